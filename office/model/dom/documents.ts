import { escapeHtml } from '#common/markup/html-escape.ts'
import { extractCSSFontFaceRulesText } from './font-faces.ts'
import { generateResourceString, type ResourceContent } from './resource-string.ts'

// Apps get all of these; the engine itself calls only some.

/** The document that creates nodes: the given one, else the page's. */
export function getDocument(options?: { readonly document?: Document | null } | null): Document {
  const found = options?.document ?? globalThis.document
  if (!found) throw new RangeError('A document must be given in a non-browser environment.')
  return found
}

export interface DocumentContent {
  readonly lang?: string
  readonly headContent?: ResourceContent
  readonly bodyContent?: ResourceContent
}

/** Replaces the whole document by a new page. */
export function resetDocument(document: Document, content: DocumentContent = {}): void {
  const { lang, headContent, bodyContent } = content
  document.open()
  document.write(
    '<!DOCTYPE html>',
    lang ? `<html lang="${escapeHtml(lang)}">` : '<html>',
    `<head><meta charset="utf-8">${generateResourceString(headContent)}</head>`,
    `<body>${generateResourceString(bodyContent)}</body></html>`,
  )
  document.close()
}

export interface OpenWindowOptions extends DocumentContent {
  readonly url?: string
  readonly target?: string
  readonly features?: string
  /** the new page gets the font faces of the one that opens it */
  readonly inheritFontFaces?: boolean
}

export function openWindow(window: Window, options: OpenWindowOptions = {}): Window | null {
  const { url = '', target = '', features, inheritFontFaces } = options
  const opened = window.open(url, target, features)
  if (!opened) return null
  resetDocument(opened.document, options)
  if (inheritFontFaces) {
    // Through the DOM, as the text of a style element can't be escaped in markup.
    const style = opened.document.createElement('style')
    style.textContent = extractCSSFontFaceRulesText(window.document.styleSheets)
    opened.document.head.append(style)
  }
  return opened
}

/** The address of the first script whose address holds the part. */
export function getHTMLScriptSrc(document: Document, part: string): string {
  // No address has these, and they would end the selector's text, or stand for something else in it.
  if (/["\\\n\r\f]/.test(part)) return ''
  return document.querySelector(`script[src*="${part}"]`)?.getAttribute('src') ?? ''
}
