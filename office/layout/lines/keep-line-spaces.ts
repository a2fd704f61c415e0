import { isElementNode, isTextNode } from '#office/model/dom/node-kinds.ts'
import { firstDescendant } from '#office/model/dom/tree.ts'
import { isLineElement } from '#office/view/core/pm-element/element-kinds.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { findEndOf } from './hanging-spaces.ts'

/** In right-to-left text, a no-break space would join the numbers beside it into one. */
const spaceInNumbers = /\p{Nd} \p{Nd}/u
const otherSpaces = /(?<!\p{Nd}) | (?!\p{Nd})/gu

/**
 * Browsers wrap at ordinary spaces, and drop them at the end of a line, so the spaces of a line become no-break ones.
 * Those that hang over its end stay ordinary.
 */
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

/** Makes the spaces of the text no-break ones. `before` and `after` are the characters around it. */
function keepSpaces(text: string, before: string, after: string): string {
  const all = before + text + after
  if (!spaceInNumbers.test(all)) return text.replaceAll(' ', '\u00a0')
  const kept = all.replace(otherSpaces, '\u00a0')
  // Not a slice of `kept`: browsers treat what was sliced from a string with Arabic letters as Arabic text, too.
  return text.replace(/ /g, (_, at: number) => kept[before.length + at]!)
}

/**
 * Collects the texts of a line, without those of its drawings, whose own lines are ready. A `TreeWalker` takes several
 * times as long.
 */
function addOwnTexts(element: Element, texts: Text[]): void {
  for (let at = element.firstChild; at; at = at.nextSibling) {
    if (isTextNode(at)) texts.push(at)
    else if (isElementNode(at) && !isLineElement(at)) addOwnTexts(at, texts)
  }
}
