import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import type { DrawnImages, OfficePackage } from '../../container/office-package.ts'
import { localName } from '../../drawing/names.ts'
import { imageSize } from '../../images/image-size.ts'
import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { SheetDrawing } from './read-drawings.ts'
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
/** Of a sheet. Each is an element that moves with its cell, and a small file may have a million. */
const mostPictures = 3000

/** Their namespaces have no usual prefix here. */
function childrenCalled(parent: XmlElement | undefined, name: string): XmlElement[] {
  return parent ? elements(parent).filter(child => localName(child) === name) : []
}

function inside(root: XmlElement | undefined, name: string): XmlElement[] {
  const children = root ? elements(root) : []
  return [...childrenCalled(root, name), ...children.flatMap(child => inside(child, name))]
}

/**
 * The pictures that cells hold as their values, by the numbers that cells have for them. These lead over the
 * values of a richer kind, whose structures tell where they name a picture. `listPart` names the pictures; `read`
 * gives the workbook's part of a type.
 */
export function readPictureValues(
  file: OfficePackage,
  listPart: string | undefined,
  read: (type: string) => XmlElement | undefined,
): ReadonlyMap<string, string> {
  const pictures = new Map<string, string>()
  const list = read('richValueRel')
  if (listPart === undefined || !list) return pictures

  const relationships = file.relationshipsOf(listPart)
  const links = childrenCalled(list, 'rel').map(({ attributes }) => attributes['r:id'] ?? '')
  const places = inside(read('rdRichValueStructure'), 's').map(structure =>
    childrenCalled(structure, 'k').findIndex(({ attributes }) =>
      /LocalImageIdentifier$/.test(attributes.n ?? ''),
    ),
  )
  const values = childrenCalled(read('rdRichValue'), 'rv').map(value => {
    const place = places[Number(value.attributes.s)] ?? -1
    const link = childrenCalled(value, 'v')[place]
    const target = link && relationships.get(links[Number(ownText(link))] ?? '')
    return target?.external ? undefined : target?.target
  })
  const metadata = read('sheetMetadata')
  const numbers = childrenCalled(metadata, 'futureMetadata')
    .filter(({ attributes }) => attributes.name === 'XLRICHVALUE')
    .flatMap(one => childrenCalled(one, 'bk'))
    .map(one => Number(inside(one, 'rvb')[0]?.attributes.i))
  const [cells] = childrenCalled(metadata, 'valueMetadata')
  for (const [index, one] of childrenCalled(cells, 'bk').entries()) {
    const [record] = childrenCalled(one, 'rc')
    const part = values[numbers[Number(record?.attributes.v)] ?? -1]
    if (part) pictures.set(String(index + 1), part)
  }
  return pictures
}

/** As large as they fit into their cells, in the middle. */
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
