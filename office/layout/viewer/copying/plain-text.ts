import type { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { isListBlockType } from '#office/model/schema/list-block-type.ts'

/** A line for each paragraph and each row of a table; tabs between cells. */
const plainText = (content: Fragment): string => [...writePlainText(content)].join('\n')

/** Like `plainText`, block by block. */
export function* writePlainText(content: Fragment): Generator<string, void> {
  const nodes = content.getContent()
  if (nodes[0]?.isInline) yield inlineText(content)
  else for (const block of nodes) yield blockText(block)
}

function blockText(block: Node): string {
  if (block.is('TableRowType')) {
    return block.getContent().map(cellText).join('\t')
  }
  if (!block.isTextblock) return plainText(block.content)
  const { type } = block
  const isItem = isListBlockType(type) && type.isValidListBlock(block)
  const text = inlineText(block.content)
  if (!isItem) return text
  // The text may itself begin with the tab between it and its marker.
  return `${type.getListText(block).trim()}\t${text.replace(/^\t/, '')}`
}

/** On one line and without tabs, as each of them would begin another row or cell. */
const cellText = (cell: Node): string => plainText(cell.content).replace(/[\n\t]/g, ' ')

/** Joiners keep lines of the document from ending beside drawings and markers. Other programs have no use for them. */
export const withoutJoiners = (text: string): string => text.replaceAll('\u2060', '')

/** What stands in shapes follows the text that they stand in. */
function inlineText(content: Fragment): string {
  const boxes = content.getContent().filter(node => !node.isText && !node.isEmpty)
  const own = withoutJoiners(content.textBetween(0, content.size))
  const texts = [own, ...boxes.map(box => plainText(box.content))]
  return texts.filter(text => text !== '').join('\n')
}
