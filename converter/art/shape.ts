import { attempt } from '../attempt.ts'
import type { BinaryView } from '../container/binary-view.ts'
import { deepestGroup } from '../drawing/drawing-limits.ts'
import { type ArtRecord, readRecords, recordType } from './records.ts'
import { readOptions, type ShapeOptions } from './shape-options.ts'

export interface ArtBox {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** Stored outlines count in so many parts of the shape's own width and height, unless they bring a space of their own. */
export const shapeParts = 21_600

/** The preset of a part of an ellipse, which is a mere line unless it says so. */
export const arc = 19

/** A shape, a picture or a group of them. */
export interface Shape {
  readonly id: number
  /** of its outline among the known ones */
  readonly preset: number
  readonly flipH: boolean
  readonly flipV: boolean
  readonly options: ShapeOptions
  /** of a group, back to front */
  readonly members: readonly Shape[]
  /** where the members have their places */
  readonly space?: ArtBox
  /** in the space of the group around it */
  readonly box?: ArtBox
  /** It is what lies behind all others on its page. */
  readonly isBackground: boolean
  /** What the program says of it in its own way: where it stands, what it is for, and what is written in it. */
  readonly place?: BinaryView
  readonly role?: BinaryView
  readonly text?: BinaryView
}

/** Undefined for a record that is neither a shape nor a group, and for a damaged one. `list` reads the records of groups. */
export function readShape(record: ArtRecord, depth = 0, list = readRecords): Shape | undefined {
  if (record.type === recordType.shape) {
    return attempt('A shape', () => readSingleShape(record))
  }
  if (record.type !== recordType.group || depth > deepestGroup) return undefined
  // The first record is that of the group itself.
  const [first, ...others] = list(record.content)
  const group = first && readShape(first, depth + 1)
  if (!group) return undefined
  return { ...group, members: others.flatMap(member => readShape(member, depth + 1, list) ?? []) }
}

const deletedFlag = 0x08
const flipHFlag = 0x40
const flipVFlag = 0x80
const backgroundFlag = 0x400

function readSingleShape({ content }: ArtRecord): Shape | undefined {
  const records = readRecords(content)
  const find = (type: number) => records.find(record => record.type === type)
  const head = find(recordType.shapeHead)
  if (!head) return undefined
  const flags = head.content.u32(4)
  if (flags & deletedFlag) return undefined
  return {
    id: head.content.u32(0),
    preset: head.instance,
    flipH: (flags & flipHFlag) !== 0,
    flipV: (flags & flipVFlag) !== 0,
    options: readOptions(records),
    members: [],
    space: readBox(find(recordType.groupSpace)?.content),
    box: readBox(find(recordType.memberPlace)?.content),
    isBackground: (flags & backgroundFlag) !== 0,
    place: find(recordType.place)?.content,
    role: find(recordType.role)?.content,
    text: find(recordType.text)?.content,
  }
}

function readBox(view: BinaryView | undefined): ArtBox | undefined {
  if (!view) return undefined
  const [left, top] = [view.i32(0), view.i32(4)]
  return { left, top, width: view.i32(8) - left, height: view.i32(12) - top }
}
