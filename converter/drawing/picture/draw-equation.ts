import { partition } from 'es-toolkit'
import { escapeXml } from '#common/markup/escape-xml.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { equationOf } from '../../node-attrs.ts'
import { markStyles } from './mark-styles.ts'

/**
 * A word with its reading above it, for which browsers have a way in columns, too. It is stored as an equation whose text is
 * "word(reading)"; undefined for all others.
 */
export function drawReading(node: NodeJson): string | undefined {
  const { text, texts } = equationOf(node)
  const [word, reading] = partition(texts, ({ y }) => y === 0)
  const lettersOf = (parts: typeof texts) => parts.map(part => part.text).join('')
  if (text !== `${lettersOf(word)}(${lettersOf(reading)})`) return undefined
  const [wordLook, readingLook] = [word, reading].map(parts => {
    const { size, marks = [] } = parts[0]!
    return `${markStyles(marks as MarkJson[])}font-size:${size}px`
  })
  return `<ruby style="${wordLook}">${escapeXml(lettersOf(word))}<rt style="${readingLook}">${escapeXml(lettersOf(reading))}</rt></ruby>`
}

/** The equation as the engine draws it in its lines. */
export function drawEquation(node: NodeJson): string {
  const { marks = [] } = node
  const { width, height, depth, lines, lineWidth, texts } = equationOf(node)
  const path = lines
    ? `<path d="${lines}" fill="none" stroke="currentColor" stroke-width="${lineWidth}"/>`
    : ''
  const letters = texts.map(({ text, x, y, size, marks = [] }) => {
    const style = `${markStyles(marks as MarkJson[])}font-size:${size}px;white-space:pre`
    return `<text x="${x}" y="${y}" fill="currentColor" style="${style}">${escapeXml(text)}</text>`
  })
  const style = `overflow:visible;writing-mode:horizontal-tb;vertical-align:${-depth}px;${markStyles(marks)}`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height + depth}" style="${style}"><g transform="translate(0 ${height})">${path}${letters.join('')}</g></svg>`
}
