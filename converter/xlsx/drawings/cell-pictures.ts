import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { imageSize } from '../../images/image-size.ts'
import type { SheetDrawing } from './anchored-source.ts'
import { SheetGrid } from './sheet-grid.ts'

/** A cell whose value is a picture. */
export interface CellPicture {
  readonly row: number
  readonly col: number
  /** the picture's part */
  readonly part: string
}

/** px that stay free around it */
const margin = 2
/** Pictures that a sheet shows. Each is an element that moves with its cell, and a small file may have a million. */
const mostPictures = 3000

/** Places each picture in the middle of its cell, as large as it fits. */
export function placeCellPictures(
  all: readonly CellPicture[],
  sheet: SheetSnapshot,
  { file, images }: { readonly file: OfficePackage; readonly images: DrawnImages },
): SheetDrawing[] {
  if (all.length === 0) return []
  const pictures = all.slice(0, mostPictures)
  const grid = new SheetGrid(sheet)
  const sizes = new Map(
    [...new Set(pictures.map(({ part }) => part))].map(part => {
      const bytes = file.readBytes(part)
      return [part, bytes && imageSize(bytes)] as const
    }),
  )
  const merged = new Map(sheet.mergeCells?.map(area => [`${area[0]} ${area[1]}`, area] as const))
  return pictures.map(({ row, col, part }, index) => {
    const [, , bottom, right] = merged.get(`${row} ${col}`) ?? [row, col, row, col]
    const room = {
      width: Math.max(1, grid.widthBetween(col, right + 1) - 2 * margin),
      height: Math.max(1, grid.heightBetween(row, bottom + 1) - 2 * margin),
    }
    const own = sizes.get(part) ?? room
    const scale = Math.min(room.width / own.width, room.height / own.height)
    const [width, height] = [own.width * scale, own.height * scale]
    const from = {
      row,
      col,
      rowOffset: margin + (room.height - height) / 2,
      colOffset: margin + (room.width - width) / 2,
    }
    const pos = { type: 1, from, width, height } as const
    return { id: `v${index + 1}`, type: 'img', path: images.nameOf(part), pos }
  })
}
