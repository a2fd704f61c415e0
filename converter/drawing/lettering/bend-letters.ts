import type { Size } from '#common/size.ts'
import { type FilledForm, isRound, type LetterForm, type Spot } from './letter-forms.ts'
import type { LetterLine, LetterSizes, PlacedLetter } from './letter-line.ts'
import { standAround, standInRing } from './letters-around.ts'

/** Each letter leans, is stretched and turned as a whole. That looks nearly the same as if its strokes were bent. */
export function bendLetters(
  lines: readonly LetterLine[],
  form: LetterForm,
  box: Size,
  sizes: LetterSizes,
): PlacedLetter[] {
  if (!isRound(form)) return fillForm(lines, form, box, sizes)
  return form.isSplit && lines.length > 1
    ? standInRing(lines, form, box, sizes)
    : standAround(lines, form, box, sizes)
}

/** The lines share the height of the form, and the widest one is as long as its edges. */
function fillForm(
  lines: readonly LetterLine[],
  { top, bottom }: FilledForm,
  { width, height }: Size,
  { distance, before = 0.5 }: LetterSizes,
): PlacedLetter[] {
  const widest = Math.max(...lines.map(line => line.width))
  const first = lines[0]!
  const tall = first.ascent + (lines.length - 1) * distance + lines.at(-1)!.descent
  /**
   * px of a point in the form: both numbers are shares, of its edges' length and of the way from the upper to the lower one
   */
  const between = (along: number, down: number): Spot => {
    const [above, below] = [top(along), bottom(along)]
    return [
      (above[0] + (below[0] - above[0]) * down) * width,
      (above[1] + (below[1] - above[1]) * down) * height,
    ]
  }
  return lines.flatMap((line, index) => {
    const start = (widest - line.width) * before
    const baseline = (first.ascent + index * distance) / tall
    // Letters follow their baseline, and are as wide as their middle: what is narrower above is wider below.
    const waist = baseline - line.ascent / tall / 2
    return line.letters.map((letter): PlacedLetter => {
      const [from, to] = [start + letter.left, start + letter.left + letter.width]
      const reach = (down: number) =>
        distanceTo(between(from / widest, down), between(to / widest, down))
      const [x, y] = reach(baseline)
      const wider = Math.hypot(...reach(waist)) / Math.hypot(x, y) || 1
      const [across, along] = [x * wider, y * wider]
      const middle = (from + to) / 2 / widest
      const down = distanceTo(between(middle, 0), between(middle, 1))
      const foot = between(middle, baseline)
      return {
        letter,
        // The letter's x axis runs along the baseline, its y axis from the upper edge to the lower one.
        matrix: [
          across / letter.width,
          along / letter.width,
          down[0] / tall,
          down[1] / tall,
          foot[0] - across / 2,
          foot[1] - along / 2,
        ],
      }
    })
  })
}

const distanceTo = ([fromX, fromY]: Spot, [toX, toY]: Spot): Spot => [toX - fromX, toY - fromY]
