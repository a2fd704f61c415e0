import { isSafeContentUrl, isSafeDownloadUrl, isSafeLink } from '#common/markup/safe-url.ts'
import { setInlineStyle } from '../dom/css-values.ts'
import { xlinkNS } from '../dom/node-kinds.ts'
import type { RenderAttrs } from './render-spec.ts'
import type { InlineStyle, StyledElement } from './styled-elements.ts'

type AttrSetter = (element: StyledElement, value: unknown) => void

/** Attributes that aren't simply set as text. */
const setters = new Map<string, AttrSetter>([
  ['class', addClasses],
  ['classList', addClasses],
  ['style', setStyleText],
  ['inline_style', (element, value) => setInlineStyle(element, value as InlineStyle)],
])

/**
 * The `inline_style` of an element that can be created with it (`createStyledElement`). One that also has a `style` text
 * can't: that text replaces all properties, so the others have to be set after it.
 */
export function styleToMakeWith({ style, inline_style }: RenderAttrs): InlineStyle | undefined {
  return style == null ? ((inline_style as InlineStyle | null) ?? undefined) : undefined
}

/**
 * Writes the attributes of a render spec, but for the style that the element was created with (`styleToMakeWith`). Their
 * values, and some names, come from the file shown.
 */
export function setDomAttrs(element: StyledElement, attrs: RenderAttrs): void {
  const made = styleToMakeWith(attrs)
  for (const name of Object.keys(attrs)) {
    const value = attrs[name]
    if (value == null || value === made) continue
    const set = setters.get(name)
    if (set) set(element, value)
    else setTextAttr(element, name, String(value))
  }
}

function addClasses(element: StyledElement, value: unknown): void {
  element.setAttribute('class', joinWords(element.getAttribute('class') ?? '', value))
}

/** Adds a word, or all of a nested list, with a blank before each. */
function joinWords(text: string, value: unknown): string {
  if (!value) return text
  if (Array.isArray(value)) return value.reduce<string>((all, item) => joinWords(all, item), text)
  return text && !text.endsWith(' ') ? `${text} ${value}` : `${text}${value}`
}

/** Through the style object: pages may forbid the attribute. */
function setStyleText({ style }: StyledElement, value: unknown): void {
  style.cssText = String(value)
  for (const name of [...style]) {
    if (!isSafeStyle(name, style.getPropertyValue(name))) style.removeProperty(name)
  }
}

/**
 * Neither loads anything nor lays the element over the whole page. Values are as the browser writes
 * them: other spellings of `url` are gone, and a value is empty where a variable hides it.
 */
function isSafeStyle(name: string, value: string): boolean {
  if (value === '' || (name === 'position' && value === 'fixed')) return false
  return !/(?:image-set|var)\(|url\((?!"(?:#|data:|blob:))/i.test(value)
}

function setTextAttr(element: StyledElement, name: string, text: string): void {
  if (!isSafeName(name)) return
  if (addressAttrs.has(name.toLowerCase()) && !isSafeAddress(element, text)) return
  if (name === 'xlink:href') element.setAttributeNS(xlinkNS, name, text)
  else element.setAttribute(name, text)
}

/**
 * Neither a name that the DOM refuses nor one whose value would run as script or as a page. "style" only comes here in
 * another spelling, which would get around the checks of `setStyleText`.
 */
function isSafeName(name: string): boolean {
  return /^[a-z_][\w:.-]*$/i.test(name) && !/^(?:on|srcdoc$|style$)/i.test(name)
}

const addressAttrs = new Set([
  'href',
  'xlink:href',
  'src',
  'data',
  'action',
  'formaction',
  'poster',
])
const linkTags = new Set(['a', 'area'])
const mediaTags = new Set(['img', 'image', 'feImage', 'source', 'video', 'audio'])

function isSafeAddress({ localName }: Element, address: string): boolean {
  if (linkTags.has(localName)) return isSafeLink(address)
  return mediaTags.has(localName) ? isSafeDownloadUrl(address) : isSafeContentUrl(address)
}
