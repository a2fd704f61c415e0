import { type PlusBrush, readBrush } from './plus-brush.ts'
import { type PlusImage, readImage } from './plus-image.ts'
import { type PlusPath, readPath } from './plus-path.ts'
import { type PlusPen, readPen } from './plus-pen.ts'
import { PlusReader } from './plus-reader.ts'
import { type PlusRegion, readRegion } from './plus-region.ts'
import { type PlusFont, type PlusTextFormat, readFont, readTextFormat } from './plus-text.ts'

interface Kinds {
  readonly brush: { readonly kind: 'brush'; readonly brush: PlusBrush }
  readonly pen: PlusPen
  readonly path: PlusPath
  readonly region: PlusRegion
  readonly image: PlusImage
  readonly font: PlusFont
  readonly format: PlusTextFormat
}

type PlusObject = Kinds[keyof Kinds]

/** By the numbers of their kinds. */
const readers: readonly (((reader: PlusReader) => PlusObject | undefined) | undefined)[] = [
  undefined,
  reader => ({ kind: 'brush', brush: readBrush(reader) }),
  readPen,
  readPath,
  readRegion,
  readImage,
  readFont,
  readTextFormat,
]

/** What the commands of a drawing name by numbers. */
export class PlusObjects {
  readonly #objects = new Map<number, PlusObject>()

  /** `flags` have its number and its kind. */
  add(flags: number, data: Uint8Array): void {
    this.#objects.delete(flags & 0xff)
    const object = readers[(flags >> 8) & 0x7f]?.(new PlusReader(data))
    if (object) this.#objects.set(flags & 0xff, object)
  }

  /** Throws a RangeError when there is none of that kind: the command can't be carried out. */
  find<Kind extends keyof Kinds>(flags: number, kind: Kind): Kinds[Kind] {
    const object = this.#objects.get(flags & 0xff)
    if (object?.kind !== kind) throw new RangeError(`A ${kind} is missing.`)
    return object as Kinds[Kind]
  }

  findOr<Kind extends keyof Kinds>(flags: number, kind: Kind, usual: Kinds[Kind]): Kinds[Kind] {
    const object = this.#objects.get(flags & 0xff)
    return object?.kind === kind ? (object as Kinds[Kind]) : usual
  }
}
