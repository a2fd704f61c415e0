import { cssFont, measuringContext } from '#common/measuring-context.ts'
import type { MarkJson, NodeJson } from '../document-json.ts'

/** of texts that name none */
interface UsualFont {
  /** pt */
  readonly size: number
  readonly family: MarkJson
}

/** Words up to their hyphens, and the signs between which lines may break anywhere */
const unbroken =
  /[\u2e80-\u9fff\uac00-\ud7af\uf900-\uffef]|(?:[^\s\-\u2e80-\u9fff\uac00-\ud7af\uf900-\uffef]|-(?!\p{L}))+-?|-/gu

/** How many lines a paragraph has beyond those that its breaks make, in lines of `room` px. */
export function countWraps(
  content: readonly NodeJson[],
  room: number,
  font: UsualFont = { size: 11, family: { _: 'font_family', value: 'Arial' } },
): number {
  const context = measuringContext()
  let [wraps, used] = [0, 0]
  const place = (width: number) => {
    if (used > 0 && used + width > room) {
      wraps++
      used = 0
    }
    // A word that is wider than the box goes on in the next line.
    const cuts = width > room ? Math.ceil(width / room) - 1 : 0
    wraps += cuts
    used += width - cuts * room
  }
  for (const { type, attrs, text, marks = [] } of content) {
    if (type === 'hard_break') used = 0
    if (type === 'equation') place(Number(attrs?.width))
    if (!context || !text) continue
    const mark = (name: string) => marks.find(({ _ }) => _ === name)
    const px = Number(mark('font_size')?.value ?? font.size) / 0.75
    const family = String(mark('font_family')?.value ?? font.family.value)
    context.font = `${mark('strong') ? 'bold ' : ''}${cssFont(px, family)}`
    const space = context.measureText(' ').width
    let end = 0
    for (const { 0: word, index } of text.matchAll(unbroken)) {
      used += (index - end) * space
      end = index + word.length
      place(context.measureText(word).width)
    }
    used += (text.length - end) * space
  }
  return wraps
}
