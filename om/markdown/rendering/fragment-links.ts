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
    const name = decodeFragment(link.getAttribute('href')!.slice(1))
    findPlace(content, name)?.scrollIntoView({ block: 'start' })
  })
}

/** An element that the file names so, or the heading whose words make the name. */
function findPlace(content: HTMLElement, name: string): Element | undefined {
  const named = CSS.escape(namePrefix + name)
  const headings = content.querySelectorAll('h1, h2, h3, h4, h5, h6')
  return (
    content.querySelector(`#${named}, [name="${named}"]`) ??
    [...headings].find(heading => headingName(heading) === name.toLowerCase())
  )
}

function headingName(heading: Element): string {
  const words = heading.textContent.trim().toLowerCase()
  return words.replace(/[^\p{L}\p{M}\p{N}\p{Pc}\- ]/gu, '').replaceAll(' ', '-')
}

function decodeFragment(fragment: string): string {
  try {
    return decodeURIComponent(fragment)
  } catch {
    return fragment
  }
}
