import type { Component } from 'vue'
import { type Drawing, drawingOf } from './drawing.ts'

/** The properties by which the style sheet paints an icon that has no drawing inside */
export type IconPicture = Readonly<Record<'--icon-shape' | '--icon-picture', string>>

const known = new WeakMap<object, Map<string, IconPicture>>()

/**
 * A drawing as a background picture. One colour follows the text, as the shape of a mask; a picture
 * can't, so a drawing with colours of its own keeps those of the theme at its first use.
 */
export function pictureOf(
  component: Component | string | undefined,
  width?: number,
  height?: number,
): IconPicture | undefined {
  const drawing = typeof component === 'string' ? undefined : drawingOf(component)
  if (!drawing) return undefined
  const pictures = known.get(drawing) ?? new Map<string, IconPicture>()
  known.set(drawing, pictures)
  const size = `${width} ${height}`
  const picture = pictures.get(size) ?? paint(drawing, width, height)
  pictures.set(size, picture)
  return picture
}

function paint(drawing: Drawing, width?: number, height?: number): IconPicture {
  const { grid, width: ownWidth = grid, parts } = drawing
  const hasColors = parts.some(part => typeof part === 'object' && part.color)
  const ink = hasColors ? 'var(--kit-text-soft)' : '#000'
  const shapes = parts.map(part => {
    const { path, line, color = ink } = typeof part === 'string' ? { path: part } : part
    const paintedBy = line === undefined ? 'fill' : `stroke-width="${line}" stroke`
    return `<path d="${path}" ${paintedBy}="${resolveColor(color)}"/>`
  })
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width ?? ownWidth}" height="${height ?? grid}" viewBox="0 0 ${ownWidth} ${grid}" fill="none" stroke-linecap="round" stroke-linejoin="round">${shapes.join('')}</svg>`
  const url = `url("data:image/svg+xml,${encodeURIComponent(svg)}")`
  return hasColors
    ? { '--icon-shape': 'none', '--icon-picture': url }
    : { '--icon-shape': url, '--icon-picture': 'linear-gradient(currentColor, currentColor)' }
}

/** Pictures know nothing of the page's properties. */
function resolveColor(color: string): string {
  const name = /^var\((--[\w-]+)\)$/.exec(color)?.[1]
  if (!name) return color
  return getComputedStyle(document.documentElement).getPropertyValue(name).trim() || '#000'
}
