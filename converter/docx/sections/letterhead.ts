import type { PageSectionJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import { round } from '../../round.ts'
import type { DocxSource } from '../docx-source.ts'
import { emptyDecoration } from './decoration-reader.ts'
import type { PageSetup } from './page-setup.ts'
import type { ShownDecoration, ShownTypes } from './shown-decorations.ts'

/** Its blocks stand before the text, and the first page begins with them, where its header would. */
export function belowLetterhead(
  { node, distance }: ShownDecoration,
  [first, ...others]: readonly PageSectionJson[],
  page: PageSetup,
): PageSectionJson[] {
  const { header, footer, margins, paper, numberFormat } = first!
  const count = node.content!.length
  const bottom = margins?.bottom ?? page.height - page.top - page.contentHeight
  const rest = {
    block: count,
    margins,
    paper,
    numberFormat,
    isWithin: true,
    header: { ...header, cover: undefined },
    footer: { ...footer, cover: undefined },
  }
  return [
    // The first page has no header any more, which the empty name says.
    { ...first!, margins: { top: round(distance), bottom: round(bottom) }, header: { normal: '' } },
    rest,
    ...others.map(each => ({ ...each, block: each.block + count })),
  ]
}

/** How much of the text's room a header may take from it, at the most. */
const highestHeader = 0.45

/** Takes out the header on the first page if it is so high that it can only be part of the text. */
export function takeLetterhead(
  shown: readonly ShownDecoration[],
  types: ShownTypes | undefined,
  { page, paragraphs }: DocxSource,
): ShownDecoration | undefined {
  const name = types?.cover ?? types?.normal
  const found = shown.find(({ node }) => node.type === 'header' && node.attrs?.type === name)
  if (!found) return undefined
  const { node } = found
  if (node.attrs?.staysInMargin) return undefined
  const height = blocksHeight(node.content!, page.contentWidth, paragraphs.usual)
  if (height <= page.contentHeight * highestHeader) return undefined
  found.node = emptyDecoration('header', name!)
  return { ...found, node }
}
