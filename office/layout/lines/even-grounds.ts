import { getInlineResult } from './element-results.ts'

interface Ground {
  readonly style: CSSStyleDeclaration
  /** px above and below the baseline */
  readonly above: number
  readonly below: number
}

/**
 * Makes the colours behind the words of a line equally high. Browsers draw them as high as each font, of which Arabic
 * letters have another one than the Latin words between them.
 */
export function evenGrounds(inlines: ParentNode): void {
  const grounds = [...inlines.children].flatMap(element => findGround(element) ?? [])
  if (grounds.length < 2) return
  const above = Math.max(...grounds.map(ground => ground.above))
  const below = Math.max(...grounds.map(ground => ground.below))
  for (const { style, ...own } of grounds) {
    style.paddingTop = `${above - own.above}px`
    style.paddingBottom = `${below - own.below}px`
  }
}

function findGround(element: Element): Ground | undefined {
  const ground = element.querySelector<HTMLElement>('[style*="background-color"]')
  const inline = getInlineResult(element)
  if (!ground || inline?.item.type !== 'text') return undefined
  const { textBoxAscent: above, textBoxDescent: below } = inline.metrics
  return { style: ground.style, above, below }
}
