import type { OfficePackage } from '../../container/office-package.ts'
import { localName } from '../../xml/local-name.ts'
import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'

/** What a cell shows in place of the value that it has for programs that know no richer ones. */
export interface RichValue {
  /** a picture's part */
  readonly picture?: string | undefined
  /** the name of a share, a place or another thing with fields */
  readonly text?: string | undefined
  readonly error?: string | undefined
  /** A format code */
  readonly numberFormat?: string | undefined
}

export interface RichValues {
  /** by the numbers that cells have for them */
  readonly byNumber: ReadonlyMap<string, RichValue>
  /** Parts of pictures by the names that formulas call them by, as in `DISPIMG("ID_1",1)`. */
  readonly pictures: ReadonlyMap<string, string>
}

/** A part of the workbook, by its type. */
export interface WorkbookPart {
  readonly path: string
  readonly root: XmlElement
}

type FindPart = (type: string) => WorkbookPart | undefined

/** By their numbers in files. Programs that don't know them have #VALUE!. */
const newerErrors: ReadonlyMap<string, string> = new Map([
  ['8', '#SPILL!'],
  ['9', '#CONNECT!'],
  ['10', '#BLOCKED!'],
  ['11', '#UNKNOWN!'],
  ['12', '#FIELD!'],
  ['13', '#CALC!'],
])

/** By their local name, as the namespaces of these parts have no usual prefix here. */
function childrenCalled(parent: XmlElement | undefined, name: string): XmlElement[] {
  return parent ? elements(parent).filter(child => localName(child) === name) : []
}

/** At any depth. */
function inside(root: XmlElement | undefined, name: string): XmlElement[] {
  const children = root ? elements(root) : []
  return [...childrenCalled(root, name), ...children.flatMap(child => inside(child, name))]
}

/**
 * A cell names an entry of the workbook's `valueMetadata`, counted from 1. That names an entry of `futureMetadata`,
 * and this one the value, which stands in a part of its own.
 */
export function readRichValues(file: OfficePackage, find: FindPart): RichValues {
  const metadata = find('sheetMetadata')?.root
  const stored = new StoredValues(file, find)
  const numbers = childrenCalled(metadata, 'futureMetadata')
    .filter(({ attributes }) => attributes.name === 'XLRICHVALUE')
    .flatMap(one => childrenCalled(one, 'bk'))
    .map(one => Number(inside(one, 'rvb')[0]?.attributes.i))
  const [cells] = childrenCalled(metadata, 'valueMetadata')
  const byNumber = new Map<string, RichValue>()
  for (const [index, one] of childrenCalled(cells, 'bk').entries()) {
    const [record] = childrenCalled(one, 'rc')
    const value = stored.read(numbers[Number(record?.attributes.v)] ?? -1)
    if (value) byNumber.set(String(index + 1), value)
  }
  return { byNumber, pictures: readNamedPictures(file, find('cellImage')) }
}

function readNamedPictures(
  file: OfficePackage,
  part: WorkbookPart | undefined,
): ReadonlyMap<string, string> {
  const links = part && file.relationshipsOf(part.path)
  return new Map(
    inside(part?.root, 'pic').flatMap(picture => {
      const name = inside(picture, 'cNvPr')[0]?.attributes.name
      const link = links?.get(inside(picture, 'blip')[0]?.attributes['r:embed'] ?? '')
      return name && link && !link.external ? [[name, link.target] as const] : []
    }),
  )
}

class StoredValues {
  readonly #values: readonly XmlElement[]
  /** the names of the fields of each kind of value */
  readonly #structures: readonly (readonly string[])[]
  readonly #pictures: readonly (string | undefined)[]
  readonly #webPictures: readonly (string | undefined)[]
  readonly #formats: readonly (string | undefined)[]

  constructor(file: OfficePackage, find: FindPart) {
    this.#values = childrenCalled(find('rdRichValue')?.root, 'rv')
    this.#structures = inside(find('rdRichValueStructure')?.root, 's').map(structure =>
      childrenCalled(structure, 'k').map(({ attributes }) => attributes.n ?? ''),
    )
    const readPictures = (part: WorkbookPart | undefined, name: string) => {
      const links = part && file.relationshipsOf(part.path)
      return inside(part?.root, name).map(({ attributes }) => {
        const link = links?.get(attributes['r:id'] ?? '')
        return link?.external ? undefined : link?.target
      })
    }
    this.#pictures = readPictures(find('richValueRel'), 'rel')
    this.#webPictures = readPictures(find('rdRichValueWebImage'), 'blip')
    this.#formats = readFormats(find)
  }

  /** Undefined for one that shows what its cell has anyway. */
  read(index: number): RichValue | undefined {
    const value = this.#values[index]
    const read = (name: string) => value && this.#readField(value, name)
    const picture =
      this.#pictures[Number(read('LocalImageIdentifier') ?? -1)] ??
      this.#webPictures[Number(read('WebImageIdentifier') ?? -1)]
    if (picture) return { picture }
    // A value that is kept up to date, such as a share, names another one, which has its text.
    const behind = this.#values[Number(read('%cvi') ?? -1)]
    const text = read('_DisplayString') ?? (behind && this.#readField(behind, '_DisplayString'))
    if (text) return { text }
    const error = newerErrors.get(read('errorType') ?? '')
    if (error) return { error }
    const numberFormat = this.#formats[Number(read('_Format') ?? -1)]
    return numberFormat ? { numberFormat } : undefined
  }

  /** `name` may have a prefix in the file, as in "_rvRel:LocalImageIdentifier". */
  #readField(value: XmlElement, name: string): string | undefined {
    const fields = this.#structures[Number(value.attributes.s)] ?? []
    const field = childrenCalled(value, 'v')[fields.findIndex(one => one.endsWith(name))]
    return field && ownText(field)
  }
}

/** Values name a bag of properties, which names a style, which names a look. */
function readFormats(find: FindPart): (string | undefined)[] {
  const sheet = find('richStyles')?.root
  const styles = inside(sheet, 'rSty')
  const looks = inside(sheet, 'dxf')
  return inside(find('rdSupportingPropertyBag')?.root, 'spb').map(bag => {
    const [first] = childrenCalled(bag, 'v')
    const look = looks[Number((first && styles[Number(ownText(first))])?.attributes.dxfid ?? -1)]
    return inside(look, 'numFmt')[0]?.attributes.formatCode
  })
}
