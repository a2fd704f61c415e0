/*
 * Packs snippets of XML into a complete OpenDocument file in memory. `makeOdf` wraps the body and
 * styles through `contentXml`, puts masters into styles.xml and zips the result, with all
 * namespaces declared on both roots.
 */
import { strToU8, zipSync } from 'fflate'

/**
 * For these the prefix is also the word in the namespace address; the pairs below differ, as
 * `draw` does with `drawing`.
 */
const prefixes = ['office', 'text', 'table', 'style', 'presentation', 'chart']
const namespaces = [
  ...prefixes.map(name => [name, name]),
  ['draw', 'drawing'],
  ['number', 'datastyle'],
  ['fo', 'xsl-fo-compatible'],
  ['svg', 'svg-compatible'],
]
  .map(([prefix, name]) => `xmlns:${prefix}="urn:oasis:names:tc:opendocument:xmlns:${name}:1.0"`)
  .concat('xmlns:xlink="http://www.w3.org/1999/xlink"')
  .join(' ')

export interface OdfContent {
  /** what stands in the body */
  readonly content: string
  /** the content's own styles */
  readonly styles?: string
  /** Masters, with the styles that they bring along. */
  readonly masters?: string
  /**
   * Further files by their path; one named content.xml or styles.xml replaces the generated one.
   */
  readonly parts?: Readonly<Record<string, string>>
}

export type OdfKind = 'text' | 'spreadsheet' | 'presentation' | 'chart'

/** The bytes of a file, as usual programs pack it. */
export function makeOdf(
  kind: OdfKind,
  { content, styles, masters, parts }: OdfContent,
): Uint8Array {
  const others = Object.entries(parts ?? {}).map(([name, text]) => [name, strToU8(text)] as const)
  // The format wants `mimetype` first and uncompressed, so its type can be read from the leading
  // bytes.
  return zipSync({
    mimetype: [strToU8(`application/vnd.oasis.opendocument.${kind}`), { level: 0 }],
    'content.xml': strToU8(contentXml(kind, content, styles)),
    'styles.xml': strToU8(
      `<office:document-styles ${namespaces}>${masters ?? ''}</office:document-styles>`,
    ),
    ...Object.fromEntries(others),
  })
}

/**
 * Snippets go in unescaped, so they must be well-formed and use the declared prefixes.
 */
export function contentXml(kind: OdfKind, content: string, styles = ''): string {
  return (
    `<office:document-content ${namespaces}><office:automatic-styles>${styles}</office:automatic-styles>` +
    `<office:body><office:${kind}>${content}</office:${kind}></office:body></office:document-content>`
  )
}
