import { isElementNode, isTextNode } from '#office/model/dom/node-kinds.ts'
import { firstDescendant } from '#office/model/dom/tree.ts'
import { isLineElement } from '#office/view/core/pm-element/element-kinds.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { findEndOf } from './hanging-spaces.ts'

/** A no-break space would join the numbers into one in right-to-left text. */
const spaceInNumbers = /\p{Nd} \p{Nd}/u
const otherSpaces = /(?<!\p{Nd}) | (?!\p{Nd})/gu

/** Browsers wrap at ordinary spaces, and drop them at the end of a line: those that hang there stay so. */
export function keepLineSpaces(line: Element): void {
  const container = new PmElement(line).childContainer()
  const hanging = new Map<Node | null, number>()
  for (const { place, from } of container ? findEndOf(container).hanging : []) {
    hanging.set(firstDescendant(place), from)
  }
  const texts: Text[] = []
  addOwnTexts(line, texts)
  for (const [index, text] of texts.entries()) {
    const { data } = text
    const end = hanging.get(text) ?? data.length
    if (end === data.length && !data.includes(' ')) continue
    const before = texts[index - 1]?.data.at(-1) ?? ''
    const after = texts[index + 1]?.data.at(0) ?? ''
    const shown = keepSpaces(data.slice(0, end), before, after) + ' '.repeat(data.length - end)
    if (shown !== data) text.data = shown
  }
}

/** Has none of them collapse. `before` and `after` are the characters around the text. */
function keepSpaces(text: string, before: string, after: string): string {
  const all = before + text + after
  if (!spaceInNumbers.test(all)) return text.replaceAll(' ', '\u00a0')
  const kept = all.replace(otherSpaces, '\u00a0')
  // Not a piece of `kept`: browsers take one that was cut from beside an Arabic letter for Arabic itself.
  return text.replace(/ /g, (_, at: number) => kept[before.length + at]!)
}

/** Of a line, without those of its drawings, whose own lines are ready. Tree walkers take several times as long. */
function addOwnTexts(element: Element, texts: Text[]): void {
  for (let at = element.firstChild; at; at = at.nextSibling) {
    if (isTextNode(at)) texts.push(at)
    else if (isElementNode(at) && !isLineElement(at)) addOwnTexts(at, texts)
  }
}
