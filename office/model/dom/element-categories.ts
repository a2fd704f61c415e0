/**
 * Sorts HTML tag names into categories and tells whether a tag or an element belongs to one. The
 * lists are the single source: the type of category names and the sets used for lookups both
 * derive from them. The sets are built once, when the module loads, so a list changed later would
 * no longer agree with them. Categories overlap: "li" is both a text block and a block.
 */
const metadata = 'base link meta noscript script style template title command'.split(' ')
const headings = 'h1 h2 h3 h4 h5 h6'.split(' ')
const table = 'table caption col colgroup tbody td tfoot th thead tr'.split(' ')

/** HTML elements by what they are good for: lower-case tag names. */
export const HTML_ELEMENT_CATEGORIES = {
  metadata,
  heading: [...headings, 'hgroup'],
  phrasing: (
    'a abbr audio b bdi bdo br button canvas cite code data datalist del dfn em embed i iframe img ' +
    'input ins kbd label map mark math meter noscript object output picture progress q ruby s samp ' +
    'script select slot small span strong sub sup svg template textarea time u var video wbr command ' +
    'keygen'
  ).split(' '),
  embedded: 'audio canvas embed iframe img math object picture svg video'.split(' '),
  ignored: ['embed', 'iframe', 'object', 'head', ...metadata],
  list: ['ol', 'ul'],
  table,
  textblock: ['p', 'li', ...headings],
  block: [
    ...(
      'address article aside blockquote dd details div dl fieldset figcaption figure footer form ' +
      `${headings.join(' ')} header hgroup hr li main menu nav ol p pre section ul`
    ).split(' '),
    ...table,
  ],
} as const satisfies Readonly<Record<string, readonly string[]>>

export type ElementCategory = keyof typeof HTML_ELEMENT_CATEGORIES

/** Tags in both cases: HTML elements report theirs in upper case. */
const tagSets = new Map(
  Object.entries(HTML_ELEMENT_CATEGORIES).map(([category, tags]) => [
    category,
    new Set(tags.flatMap(tag => [tag, tag.toUpperCase()])),
  ]),
)

export function getElementCategoryList(): ElementCategory[] {
  return Object.keys(HTML_ELEMENT_CATEGORIES) as ElementCategory[]
}

/**
 * Gives the shared list itself, not a copy; only its type keeps callers from changing it.
 */
export function getElementCategoryTags(category: ElementCategory): readonly string[] {
  return HTML_ELEMENT_CATEGORIES[category]
}

/**
 * A name may come in any mix of cases, as it is lowered first. An element's tag is looked up as
 * reported, which the sets allow for in all-lower or all-upper case.
 */
export function isElementCategory(element: Element | string, category: ElementCategory): boolean {
  const tag = typeof element === 'string' ? element.toLowerCase() : element.tagName
  return tagSets.get(category)!.has(tag)
}
