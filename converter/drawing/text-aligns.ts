/** What the engine calls the alignment of paragraphs in drawings and slides (`algn`). */
export const textAligns: ReadonlyMap<string, 'left' | 'right' | 'center' | 'justify'> = new Map([
  ['l', 'left'],
  ['r', 'right'],
  ['ctr', 'center'],
  ['just', 'justify'],
  ['justLow', 'justify'],
  ['dist', 'justify'],
  ['thaiDist', 'justify'],
])
