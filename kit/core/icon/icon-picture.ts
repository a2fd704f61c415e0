import { type Drawing, drawingOf } from './drawing.ts'

/** The properties by which the style sheet paints an icon that has no drawing inside */
export type IconPicture = Readonly<Record<'--icon-shape' | '--icon-picture', string>>

/** By drawing, then by size */
const painted = new WeakMap<object, Map<string, IconPicture>>()

/**
 * A drawing as a background picture. Without colours of its own it is a mask, filled with the colour
 * of the text. With colours of its own it is a plain picture, which keeps the theme's colours of the
 * moment when it was first used.
 */
export function pictureOf(
  component: unknown,
  size?: readonly [width: number, height: number],
): IconPicture | undefined {
  const drawing = drawingOf(component)
  if (!drawing) return undefined
  const pictures = painted.get(drawing) ?? new Map<string, IconPicture>()
  painted.set(drawing, pictures)
  const key = String(size)
  const picture = pictures.get(key) ?? paint(drawing, size)
  pictures.set(key, picture)
  return picture
}

function paint(drawing: Drawing, size?: readonly [width: number, height: number]): IconPicture {
  const { grid, width: ownWidth = grid, parts } = drawing
  const [width, height] = size ?? [ownWidth, grid]
  const hasColors = parts.some(part => typeof part === 'object' && part.color)
  // Parts without a colour: a plain picture can't take that of the text, and in a mask any colour will do.
  const ink = hasColors ? 'var(--kit-text-soft)' : '#000'
  const shapes = parts.map(part => {
    const { path, line, color = ink } = typeof part === 'string' ? { path: part } : part
    const paintedBy = line === undefined ? 'fill' : `stroke-width="${line}" stroke`
    return `<path d="${path}" ${paintedBy}="${resolveColor(color)}"/>`
  })
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${ownWidth} ${grid}" fill="none" stroke-linecap="round" stroke-linejoin="round">${shapes.join('')}</svg>`
  const url = `url("data:image/svg+xml,${encodeURIComponent(svg)}")`
  return hasColors
    ? { '--icon-shape': 'none', '--icon-picture': url }
    : { '--icon-shape': url, '--icon-picture': 'linear-gradient(currentColor, currentColor)' }
}

/** A picture in a data URL can't see the custom properties of the page, so their values go into it. */
function resolveColor(color: string): string {
  const name = /^var\((--[\w-]+)\)$/.exec(color)?.[1]
  if (!name) return color
  return getComputedStyle(document.documentElement).getPropertyValue(name).trim() || '#000'
}
