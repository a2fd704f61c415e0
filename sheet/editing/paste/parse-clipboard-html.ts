import { applyStyleElements } from './apply-style-elements.ts'

/**
 * What shows nothing, the comments that office programs list below a text, and what names shapes for the program that
 * they come from
 */
const ignored = `style, script, link, meta, template, base, noscript, title,
  [style="mso-element:comment-list"], [data-sessionid][data-shapeids]`
const tableParts = new Set(['THEAD', 'TBODY', 'TFOOT', 'TR', 'TD', 'TH'])

/**
 * The markup without what isn't content, each element with all its styles as its own. It belongs to no
 * page: nothing in it loads or runs.
 */
export function parseClipboardHtml(html: string): HTMLElement {
  // Only a template takes rows that stand outside of a table, and only before any other element.
  const text = html
    .replace(/<!doctype[^<>]*>|<\/?(?:html|head|body)\b[^<>]*>/gi, '')
    // A text between columns would end up before the table.
    .replace(/(<col(?:group)?\s[^<>]*>)[^<]*/gi, '$1')
  const template = document.implementation.createHTMLDocument().createElement('template')
  template.innerHTML = text
  const content = template.content.ownerDocument.createElement('div')
  content.append(template.content)
  removeConditionalParts(content)
  wrapTableParts(content)
  applyStyleElements(content)
  for (const element of content.querySelectorAll(ignored)) element.remove()
  return content
}

/**
 * Between two comments office programs write what stands in for a feature that others lack, such as the
 * bullets of a list as text.
 */
function removeConditionalParts(root: HTMLElement): void {
  const inert = root.ownerDocument
  // Unlike a list, an iterator leaves out nodes that are removed on the way.
  const comments = inert.createNodeIterator(root, NodeFilter.SHOW_COMMENT)
  let start: Node | null = null
  for (let comment = comments.nextNode(); comment; comment = comments.nextNode()) {
    const text = comment.textContent?.trim() ?? ''
    if (/^\[if[^\]]*\]$/.test(text)) start ??= comment
    if (!start || text !== '[endif]') continue
    const range = inert.createRange()
    range.setStartBefore(start)
    range.setEndAfter(comment)
    range.deleteContents()
    start = null
  }
}

function wrapTableParts(root: HTMLElement): void {
  const inert = root.ownerDocument
  let table: HTMLTableElement | null = null
  for (const node of [...root.childNodes]) {
    if (!(node.nodeType === Node.ELEMENT_NODE && tableParts.has((node as Element).tagName))) {
      if (node.textContent?.trim()) table = null
      continue
    }
    if (!table) {
      table = inert.createElement('table')
      node.before(table)
    }
    const isCell = node.nodeName === 'TD' || node.nodeName === 'TH'
    if (!isCell) table.append(node)
    else (table.rows[table.rows.length - 1] ?? table.insertRow()).append(node)
  }
}
