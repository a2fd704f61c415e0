import { type Block, Empty, isWord } from './blocks.ts'

/** Tells each block its place and its neighbours. */
export function linkBlocks(blocks: Block[]): Block[] {
  for (const [index, block] of blocks.entries()) {
    block.currentIndex = index
    block.prevBlock = blocks[index - 1]
    block.nextBlock = blocks[index + 1]
  }
  return blocks
}

export function htmlOf(blocks: readonly Block[]): string {
  return blocks.map(block => block.getDecoratedHtml()).join('')
}

/** Puts `block` where `old` stands in its linked list. */
export function replaceBlock(blocks: Block[], old: Block, block: Block): void {
  const { currentIndex, prevBlock, nextBlock, withQuote } = old
  blocks[currentIndex] = block
  Object.assign(block, { currentIndex, prevBlock, nextBlock, withQuote })
  if (prevBlock) prevBlock.nextBlock = block
  if (nextBlock) nextBlock.prevBlock = block
}

/** Puts a blank between words that touch, and one after the last word, to type on. */
export function joinEmptyToken(blocks: readonly Block[]): Block[] {
  const joined = blocks.flatMap((block, index) =>
    isWord(block) && isWord(blocks[index - 1]) ? [new Empty(' '), block] : [block],
  )
  if (isWord(joined.at(-1))) joined.push(new Empty(' '))
  return linkBlocks(joined)
}
