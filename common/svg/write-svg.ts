import { escapeXml } from '../markup/escape-xml.ts'
import type { SvgElement } from './svg-element.ts'

/** The drawing as a text of its own. Older browsers know `href` only with its prefix, `xlink:`. */
export function writeSvg(root: SvgElement): string {
  const parts: string[] = []
  write(root, parts)
  // The first part is "<svg", which the root's attributes follow.
  parts[0] += ' xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink"'
  return parts.join('')
}

function write({ name, attributes, style, children }: SvgElement, parts: string[]): void {
  parts.push(`<${name}`)
  for (const [key, value] of attributes) {
    parts.push(` ${key === 'href' ? 'xlink:href' : key}="${escapeXml(value)}"`)
  }
  if (style.size > 0) {
    const declarations = Array.from(style, ([property, value]) => `${property}:${value}`)
    parts.push(` style="${escapeXml(declarations.join(';'))}"`)
  }
  if (children.length === 0) {
    parts.push('/>')
    return
  }
  parts.push('>')
  for (const child of children) {
    if (typeof child === 'string') parts.push(escapeXml(child))
    else write(child, parts)
  }
  parts.push(`</${name}>`)
}
