import { scriptSize, smallCapitals } from '#common/text/engine-measures.ts'
import type { MarkJson } from '../../document-json.ts'
import { markedSize, sizeMark } from '../../fonts/size-mark.ts'
import { round } from '../../round.ts'

type Marks = readonly MarkJson[]

/** Makes rows of marks, each once for all texts that look the same: they are told apart by identity. */
export class SharedMarks {
  readonly #known = new Map<string, Marks>()

  /** The row that is equal to `marks`, and shared. */
  share(marks: Marks): Marks {
    const key = JSON.stringify(marks)
    const known = this.#known.get(key)
    if (known) return known
    this.#known.set(key, marks)
    return marks
  }

  /** `marks` with others behind them */
  with(marks: Marks, added: Marks): Marks {
    return this.share([...marks, ...added])
  }

  without(marks: Marks, name: MarkJson['_']): Marks {
    const rest = marks.filter(({ _ }) => _ !== name)
    return rest.length < marks.length ? this.share(rest) : marks
  }

  /** `marks` for a text of so many pt that stands above or below the line. */
  scripted(marks: Marks, size: number, script: 'superscript' | 'subscript'): Marks {
    return this.share([...this.sized(marks, scriptedSize(size)), { _: script }])
  }

  /**
   * `marks` for a text above or below the line that is to stand on it, as large as it was drawn there. `usualSize` is the
   * pt of text whose marks name no size.
   */
  onLine(marks: Marks, usualSize: number): Marks {
    const rest = marks.filter(({ _ }) => _ !== 'superscript' && _ !== 'subscript')
    if (rest.length === marks.length) return marks
    return this.sized(rest, (markedSize(marks) ?? usualSize) * scriptSize)
  }

  /** `marks` for a text whose letters stand so many pt further apart. */
  spaced(marks: Marks, points: number): Marks {
    if (points === 0) return marks
    const own = marks.find(({ _ }) => _ === 'letter_spacing')
    const value = round(Number(own?.value ?? 0) + points)
    return this.share([...marks.filter(mark => mark !== own), { _: 'letter_spacing', value }])
  }

  /**
   * `marks` for signs that are drawn so many pt narrower than their author saw them. An outline makes them wider: larger
   * letters would make their line higher.
   */
  widened(marks: Marks, points: number): Marks {
    const width = round(points)
    if (!width || marks.some(({ _ }) => _ === 'text_outline')) return marks
    const value = marks.find(({ _ }) => _ === 'color')?.value ?? '#000000'
    return this.with(marks, [{ _: 'text_outline', value, width }])
  }

  /** `marks` for a text of another size in pt. */
  sized(marks: Marks, size: number): Marks {
    const rest = marks.filter(({ _ }) => _ !== 'font_size')
    return this.share([sizeMark(size), ...rest])
  }

  /**
   * `marks` for a text of `size` pt in small capitals: `large` for its capitals, `small` for the smaller capitals that
   * stand for its small letters. Underlines note which of both they are below, so that they look like one line.
   */
  inCapitals(marks: Marks, size: number): { readonly large: Marks; readonly small: Marks } {
    const withLine = (capitals: 'large' | 'small') =>
      marks.map(mark => (mark._ === 'underline' ? { ...mark, capitals } : mark))
    return {
      large: this.share(withLine('large')),
      small: this.sized(withLine('small'), Math.round(size * smallCapitals)),
    }
  }
}

/**
 * The pt to set for a text of `size` pt above or below the line. Office programs draw it at two thirds of its size, and
 * the engine draws it at `scriptSize` of what is set.
 */
export function scriptedSize(size: number): number {
  return Math.max(1, Math.round((size * 2) / 3 / scriptSize))
}
