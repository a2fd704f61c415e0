/*
 * Builds the markup of a head or body from texts, records of addresses and lists of both, nested
 * at will. Texts pass through unchanged, so their escaping is up to the caller; names, values and
 * addresses in records are escaped here.
 */
import { isList } from '#common/is-list.ts'
import { escapeHtml } from '#common/markup/html-escape.ts'

export interface ResourceRecord {
  /** header names and their values */
  readonly metas?: Readonly<Record<string, string>>
  readonly styles?: readonly (string | null | undefined)[]
  readonly scripts?: readonly (string | null | undefined)[]
}

/** What goes into a document's head or body: markup as it is, or addresses of resources. */
export type ResourceContent =
  string | readonly ResourceContent[] | ResourceRecord | null | undefined

export function generateResourceString(content: ResourceContent): string {
  if (!content) return ''
  if (typeof content === 'string') return content
  if (isList(content)) return content.map(generateResourceString).join('')

  const metas = Object.entries(content.metas ?? {}).map(
    ([name, value]) => `<meta http-equiv="${escapeHtml(name)}" content="${escapeHtml(value)}">`,
  )
  // An absent or empty address stays in the array as it is, and `join` writes nothing for it.
  const styles = (content.styles ?? []).map(
    href => href && `<link rel="stylesheet" type="text/css" href="${escapeHtml(href)}">`,
  )
  const scripts = (content.scripts ?? []).map(
    src => src && `<script src="${escapeHtml(src)}"></script>`,
  )
  // Within a record the order is fixed; a list of records gives any other.
  return [...metas, ...styles, ...scripts].join('')
}
