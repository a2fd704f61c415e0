import { clamp } from 'es-toolkit'
import { programPart } from '../orders-by-runs.ts'
import { localChild } from '../xml/local-name.ts'
import { childElement, descendant, type XmlElement } from '../xml/xml-element.ts'
import type { DrawingSource } from './drawing-source.ts'
import type { FigureText, Sides } from './figure.ts'
import type { Scale } from './figure-frame.ts'

/**
 * Notes whether the text in a drawing shrinks with its groups, which office programs never have it do. Online editors do,
 * and write its sizes as they were before. They name no program, and have a picture stand in for the drawing, where
 * others repeat it in an older form.
 */
export function sourceOfOnlineDrawing<Source extends DrawingSource>(
  alternates: XmlElement,
  source: Source,
): Source {
  if (source.scalesText) return source
  const drawing = childElement(localChild(alternates, 'Fallback'), 'w:drawing')
  const frame = childElement(drawing, 'wp:anchor') ?? childElement(drawing, 'wp:inline')
  const picture = localChild(descendant(frame, 'a:graphic', 'a:graphicData'), 'pic')
  return picture && !source.package.has(programPart) ? { ...source, scalesText: true } : source
}

/** Groups in groups that change their text further come from a damaged file. */
const mostScaled = 100

/** The text of a figure whose groups are that much larger than in their own coordinates. */
export function scaledText(text: FigureText, { x, y }: Scale): FigureText {
  // Of a group that is stretched, letters have the side that leaves them less room.
  const scale = clamp(Math.min(x, y), 1 / mostScaled, mostScaled)
  const scaled = ({ left, top, right, bottom }: Sides): Sides => ({
    left: left * scale,
    top: top * scale,
    right: right * scale,
    bottom: bottom * scale,
  })
  return { ...text, scale, insets: scaled(text.insets), room: text.room && scaled(text.room) }
}
