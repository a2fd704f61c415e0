import { withoutAddressEscapes } from '#common/without-address-escapes.ts'
import { namePrefix } from './sanitize.ts'

/**
 * Has links to places in the same document scroll there. Their address is the viewer page's own, so
 * a new window would show an empty viewer.
 */
export function bindFragmentLinks(content: HTMLElement): void {
  content.addEventListener('click', event => {
    const link = (event.target as Element).closest('a[href^="#"]')
    if (!link) return
    event.preventDefault()
    const name = withoutAddressEscapes(link.getAttribute('href')!.slice(1))
    findPlace(content, name)?.scrollIntoView({ block: 'start' })
  })
}

/** An element that the file names so, or the heading whose words make the name. */
function findPlace(content: HTMLElement, name: string): Element | null | undefined {
  const named = CSS.escape(namePrefix + name)
  const found =
    name && (content.querySelector(`#${named}, [name="${named}"]`) ?? findHeading(content, name))
  // By the rules of the web, `#` and `#top` lead to the beginning: here, to the upper edge of the sheet.
  return found || (/^(?:top)?$/i.test(name) ? content.parentElement : undefined)
}

/** Of headings with the same words, all but the first have a number behind them: `notes`, `notes-1`. */
function findHeading(content: HTMLElement, name: string): Element | undefined {
  const wanted = name.toLowerCase()
  const letters = lettersOf(wanted)
  let similar: Element | undefined
  const counts = new Map<string, number>()
  for (const heading of content.querySelectorAll('h1, h2, h3, h4, h5, h6')) {
    const words = headingName(heading)
    const count = counts.get(words) ?? 0
    counts.set(words, count + 1)
    if (wanted === (count > 0 ? `${words}-${count}` : words)) return heading
    if (letters && letters === lettersOf(words)) similar ??= heading
  }
  return similar
}

/** Programs write the signs between words in different ways: "Q & A" is `q--a`, `q-a` or `q-&-a`. */
const lettersOf = (name: string): string => name.replace(/[^\p{L}\p{M}\p{N}]/gu, '')

function headingName(heading: Element): string {
  const words = heading.textContent.trim().toLowerCase()
  return words.replace(/[^\p{L}\p{M}\p{N}\p{Pc}\- ]/gu, '').replaceAll(' ', '-')
}
