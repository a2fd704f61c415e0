import type { OfficePackage } from '../../container/office-package.ts'
import { findDividers, makeUnread } from '../../text-dividers.ts'
import { type BlockNames, parseTextTop } from '../../text-top.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlStart } from '../../xml/parse-xml.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { openText } from './open-text.ts'

const names: BlockNames = {
  blocks: new Set(['text:p', 'text:h', 'table:table']),
  table: 'table:table',
  rows: 'table:table-row',
  tellsWidths: () => true,
  wrappers: new Set([
    'office:document-content',
    'office:body',
    'office:text',
    'text:section',
    'text:list',
    'text:list-item',
    'text:list-header',
    'text:table-of-content',
    'text:index-body',
    'text:index-title',
  ]),
}

const tags = /<(?<noStart>\/?)[\w.-]+:(?<name>p|h|table|table-row)(?=[\s/>])/
const styleName = /^<[\w.-]+:[ph]\s[^<>]*?:style-name="([^"]*)"/
/** characters of a tag that are searched for its style */
const longestTag = 1000

/** The top of a long text, in the parts of a modern Word file. Undefined where that is most of it. */
export function openTop(file: OfficePackage): OfficePackage | undefined {
  const xml = file.readBytes(file.mainPart)
  const start = xml && parseTextTop(xml, names, file.budget)
  return start && openText(file, withUnread(start))
}

/**
 * Adds the paragraphs of the unread rest that name a master page, without their text. How later pages look counts for the
 * first ones, too.
 */
function withUnread(start: XmlStart): XmlElement {
  const rest = readLaterMasters(start)
  const add = (parent: XmlElement, [name, ...path]: readonly string[]): XmlElement => ({
    ...parent,
    children: name
      ? elements(parent).map(child => (child.name === name ? add(child, path) : child))
      : [...parent.children, ...rest],
  })
  return add(start.root, ['office:body', 'office:text'])
}

function readLaterMasters(start: XmlStart): XmlElement[] {
  const { root, text } = start
  const styles = new Set(
    elements(childElement(root, 'office:automatic-styles') ?? root)
      .filter(({ attributes }) => attributes['style:master-page-name'])
      .map(({ attributes }) => attributes['style:name']),
  )
  const styleAt = (at: number) => styleName.exec(text.slice(at, at + longestTag))?.[1]
  const dividers = findDividers(
    start,
    tags,
    { table: 'table', row: 'table-row' },
    (_, at) => styles.size > 0 && styles.has(styleAt(at)),
  )
  return dividers.flatMap(({ at, blocks }) => [
    makeUnread(blocks),
    makeElement('text:p', { 'text:style-name': styleAt(at) }),
  ])
}
