import { viewOf } from '#common/view-of.ts'
import { joinBytes } from '../../../container/join-bytes.ts'
import { skipDamage } from '../skip-damage.ts'
import type { SvgDrawing } from '../svg-drawing.ts'
import { plusCommands } from './plus-commands.ts'
import { PlusObjects } from './plus-objects.ts'
import { type DrawMetafile, PlusPainter } from './plus-painter.ts'
import { PlusReader } from './plus-reader.ts'

/** bytes of a record before its data: type, flags, size and the length of the data */
const headLength = 12
const objectType = 0x4008
/** The object goes on in the next record. */
const goesOn = 0x8000

/** Carries out the commands of the newer kind ("EMF+"), which the comments of an enhanced metafile hold. */
export class PlusPlayer {
  readonly #painter: PlusPainter
  readonly #objects = new PlusObjects()
  /** the kind and number of the object that came last */
  #object: number | undefined
  /** of an object that goes on */
  #parts: Uint8Array[] = []
  /** bytes of these */
  #length = 0

  constructor(drawing: SvgDrawing, drawMetafile: DrawMetafile) {
    this.#painter = new PlusPainter(drawing, drawMetafile)
  }

  /** The records of one comment. */
  play(comment: Uint8Array): void {
    const view = viewOf(comment)
    for (let at = 0; at + headLength <= comment.length; ) {
      const size = view.getUint32(at + 4, true)
      if (size < headLength) return
      const [type, flags] = [view.getUint16(at, true), view.getUint16(at + 2, true)]
      const data = comment.subarray(at + headLength, at + size)
      const wholeLength = view.getUint32(at + 8, true)
      skipDamage(() => {
        if (type === objectType) this.#addObject(flags, data, wholeLength)
        else this.#carryOut(type, flags, new PlusReader(data))
      })
      at += size
    }
  }

  #carryOut(type: number, flags: number, data: PlusReader): void {
    plusCommands.get(type)?.({ flags, data, painter: this.#painter, objects: this.#objects })
  }

  /**
   * Large objects come in parts. `length` is that of the whole object then, and each part begins with four bytes for its own
   * length.
   */
  #addObject(flags: number, data: Uint8Array, length: number): void {
    const isPart = (flags & goesOn) !== 0
    const object = flags & ~goesOn
    if (object !== this.#object) {
      // Whatever is left of another one is damaged: its end is missing.
      this.#parts = []
      this.#length = 0
      this.#object = object
    }
    const part = isPart ? data.subarray(4) : data
    this.#parts.push(part)
    this.#length += part.length
    if (isPart && this.#length < length) return
    const whole = this.#parts.length > 1 ? joinBytes(this.#parts) : part
    this.#parts = []
    this.#length = 0
    this.#objects.add(flags, whole)
  }
}
