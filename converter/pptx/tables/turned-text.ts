/*
 * Gives the text of a turned table cell a box of its own, by treating the cell as if it were a
 * shape with text. The direction, anchor and margins that a cell keeps in its `a:tcPr` are put
 * into the form that `readTextBlock` takes for other text, and the resulting box is turned to
 * cover the cell.
 */
import type { NodeJson } from '../../document-json.ts'
import { turnedBox } from '../../drawing/box.ts'
import type { Box } from '../../drawing/figure.ts'
import { localChild } from '../../xml/local-name.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { textApart } from '../objects/box-nodes.ts'
import { readTextBlock } from '../objects/read-text-block.ts'
import type { PageContext } from '../pages/page-context.ts'
import type { RunProperties } from '../text/run-properties.ts'
import { readMargins } from './cell-margins.ts'

/**
 * A cell without properties or without `vert` counts as horizontal; every other value than `horz`
 * counts as turned.
 */
export function isTurned(cell: XmlElement): boolean {
  const { vert = 'horz' } = childElement(cell, 'a:tcPr')?.attributes ?? {}
  return vert !== 'horz'
}

/** The engine's cells only hold horizontal text. Text that runs up or down gets a box of its own above its cell. */
export function turnedText(
  cell: XmlElement,
  box: Box,
  run: RunProperties,
  context: PageContext,
): NodeJson[] {
  const body = localChild(cell, 'txBody')
  const properties = childElement(cell, 'a:tcPr')
  if (!body || !properties) return []
  const { anchor, vert = '' } = properties.attributes
  // Cells have their direction in `a:tcPr`, other text has it in `a:bodyPr`. This one stands
  // before the children of the body, ahead of any `a:bodyPr` among them.
  const settings: XmlElement = { name: 'a:bodyPr', attributes: { vert }, children: [] }
  const figureText = {
    content: { ...body, children: [settings, ...body.children] },
    anchor: anchor === 'ctr' || anchor === 'b' ? anchor : 't',
    insets: readMargins(properties),
    relationships: context.page.source.relationships,
  } as const
  const text = readTextBlock(figureText, box, context, { run })
  return text ? textApart(turnedBox(box, text.turn), text, {}, context) : []
}
