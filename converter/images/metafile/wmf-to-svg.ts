import { pxPerInch } from '#common/css-units.ts'
import type { Point } from '#common/point.ts'
import { viewOf } from '#common/view-of.ts'
import { placeableKey } from '../image-kind.ts'
import { anisotropic, mmPerInch } from './coordinates.ts'
import { Painter } from './painter.ts'
import { skipDamage } from './skip-damage.ts'
import { type FinishedDrawing, SvgDrawing } from './svg-drawing.ts'
import { wmfCommands } from './wmf-commands.ts'
import { WmfRecord, wmfRecordType } from './wmf-record.ts'

/** Bytes of the placeable header, which only some drawings have, and of the one that all have */
const placeableLength = 22
const headerLength = 18
/** of a drawing that says nothing of its size */
const usualSide = 1000

export function wmfToSvg(bytes: Uint8Array, drawing = new SvgDrawing()): FinishedDrawing {
  const records = readRecords(bytes)
  const { box, unitsPerInch } = placeOf(bytes, records)
  const size = { x: box.right - box.left, y: box.bottom - box.top }
  const perMm = unitsPerInch / mmPerInch
  const device = {
    pixelsPerMm: { x: perMm, y: perMm },
    viewportSize: { x: Math.abs(size.x), y: Math.abs(size.y) },
    mode: anisotropic,
  }
  const painter = new Painter(device, drawing)
  painter.setMapping({ windowOrigin: { x: box.left, y: box.top }, windowSize: size })
  for (const record of records) {
    skipDamage(() => wmfCommands.get(record.type)?.(painter, record))
  }
  const [width, height] = [Math.abs(size.x), Math.abs(size.y)]
  return drawing.finish(
    { left: 0, top: 0, right: width, bottom: height },
    {
      width: (width / unitsPerInch) * pxPerInch,
      height: (height / unitsPerInch) * pxPerInch,
    },
  )
}

export function readRecords(bytes: Uint8Array): WmfRecord[] {
  const records: WmfRecord[] = []
  for (let at = placeableLengthOf(bytes) + headerLength; at + 6 <= bytes.length; ) {
    const record = new WmfRecord(bytes, at)
    if (record.type === 0 || record.size < 6) break
    records.push(record)
    at += record.size
  }
  return records
}

/** Of the header before the drawing's own. Inside other drawings it is filled up to whole words of four bytes. */
function placeableLengthOf(bytes: Uint8Array): number {
  const view = viewOf(bytes)
  if (view.getUint32(0, true) !== placeableKey) return 0
  return view.getUint16(placeableLength, true) === 0 ? placeableLength + 2 : placeableLength
}

/**
 * Where the drawing lies in its own units: told by the placeable header, else by its first window. Units whose length isn't told
 * are px.
 */
function placeOf(bytes: Uint8Array, records: readonly WmfRecord[]) {
  const view = viewOf(bytes)
  if (view.getUint32(0, true) === placeableKey) {
    const box = {
      left: view.getInt16(6, true),
      top: view.getInt16(8, true),
      right: view.getInt16(10, true),
      bottom: view.getInt16(12, true),
    }
    if (box.left !== box.right && box.top !== box.bottom) {
      return { box, unitsPerInch: view.getUint16(14, true) || pxPerInch }
    }
  }
  const size = records.find(({ type }) => type === wmfRecordType.windowSize)?.point(0)
  const origin = records.find(({ type }) => type === wmfRecordType.windowOrigin)?.point(0)
  const { x: left, y: top } = origin ?? { x: 0, y: 0 }
  const { x: width, y: height } =
    size?.x && size.y ? size : (bitmapEnd(records) ?? { x: usualSide, y: usualSide })
  const box = { left, top, right: left + width, bottom: top + height }
  return { box, unitsPerInch: pxPerInch }
}

/** Where a bitmap's height stands in its record, as a number of two bytes; its width and place follow. */
const bitmapPlaces: ReadonlyMap<number, number> = new Map<number, number>([
  [wmfRecordType.copiedBitmap, 4],
  [wmfRecordType.stretchedCopy, 6],
  [wmfRecordType.stretchedBitmap, 7],
])

/** A drawing without any window may be a single bitmap, and is as large as that. */
function bitmapEnd(records: readonly WmfRecord[]): Point | undefined {
  const bitmap = records.find(({ type }) => bitmapPlaces.has(type))
  if (!bitmap) return undefined
  const at = bitmapPlaces.get(bitmap.type)!
  const [height, width, top, left] = [0, 1, 2, 3].map(next => bitmap.i16(at + next))
  const end = { x: left! + width!, y: top! + height! }
  return end.x > 0 && end.y > 0 ? end : undefined
}
