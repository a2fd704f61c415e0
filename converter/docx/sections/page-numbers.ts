import type { NodeJson } from '../../document-json.ts'
import { pageNumberPlace } from '../text/paragraph-content.ts'

/** What stands around a page's number and means nothing without it, in the languages of office programs. */
const numberWords = new Set(
  (
    'page pages p pg of seite seiten von página páginas pagina pagine pág pag de di sur sida sidor av ' +
    'side sider af strona stron str z ze strana stran oldal sayfa halaman trang страница страниц стр из ' +
    'сторінка з σελίδα หน้า'
  ).split(' '),
)

const numberSigns = /[第页頁共张張페이지ページ쪽の/\d\s\-–—|.,:()[\]~·•]+/gu

/**
 * Takes the place of the page's number out of a paragraph: the page shows the number itself, at one
 * of its sides. "Page … of 9" goes with it.
 */
export function takePageNumber(
  nodes: readonly NodeJson[],
  alignment: string,
): { nodes: NodeJson[]; side: 'l' | 'r' } {
  const segments: NodeJson[][] = [[]]
  for (const node of nodes) {
    if (node.type === 'tab' || node.type === 'hard_break') segments.push([node])
    else segments.at(-1)?.push(node)
  }
  const index = segments.findIndex(segment => segment.includes(pageNumberPlace))
  const kept = segments.map((segment, place) => {
    if (place !== index) return segment
    const [separator] = segment
    const first = separator && separator.type !== 'text' && separator !== pageNumberPlace
    const rest = segment.filter(node => node !== pageNumberPlace)
    return isOnlyDecoration(rest) ? (first && place > 0 ? [separator] : []) : rest
  })
  while (kept.length > 0 && kept.at(-1)?.every(node => node.type === 'tab')) kept.pop()
  const isLeft = index === 0 && (alignment === 'left' || alignment === 'justify')
  return { nodes: kept.flat(), side: isLeft ? 'l' : 'r' }
}

function isOnlyDecoration(nodes: readonly NodeJson[]): boolean {
  if (nodes.some(node => node.type !== 'text' && node.type !== 'tab')) return false
  const words = nodes.map(node => node.text ?? ' ').join('')
  return words
    .toLowerCase()
    .replace(numberSigns, ' ')
    .split(' ')
    .every(word => word === '' || numberWords.has(word))
}
