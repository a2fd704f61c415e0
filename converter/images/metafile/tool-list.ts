import { blackPen, noBrush, noPen, plainFont, solidBrush, type Tool, whiteBrush } from './tools.ts'

/** The number of a tool has 16 bits: that makes 256 blocks of 256 numbers each. */
const blockSize = 256

/** The pens, brushes and fonts of a drawing, which its commands name by number. */
export class ToolList {
  /** By number. Maps grow slow where the same number is deleted and set over and over. */
  readonly #tools: (Tool | undefined)[] = []
  /** How many numbers of each block are taken: the first free one is found without trying them all. */
  readonly #taken = new Uint16Array(blockSize)

  set(number: number, tool: Tool | undefined): void {
    const block = Math.floor(number / blockSize)
    if (block >= this.#taken.length) return
    this.#taken[block]! += Number(tool !== undefined) - Number(this.#tools[number] !== undefined)
    this.#tools[number] = tool
  }

  /** Under the first free number, as the older format wants it. */
  add(tool: Tool): void {
    const block = this.#taken.findIndex(count => count < blockSize)
    if (block < 0) return
    let number = block * blockSize
    while (this.#tools[number]) number++
    this.set(number, tool)
  }

  delete(number: number): void {
    this.set(number, undefined)
  }

  find(number: number): Tool | undefined {
    return this.#tools[number] ?? stockTools.get(number)
  }
}

/** Numbers from here on are those of the tools that every device has. */
const firstStockNumber = 0x8000_0000

/** Behind the pens come the fonts of the device and the system, all of which are drawn as the plain one. */
const stockFonts = Array.from({ length: 9 }, () => plainFont)

const stockTools: ReadonlyMap<number, Tool> = new Map(
  [
    whiteBrush,
    solidBrush('#c0c0c0'),
    solidBrush('#808080'),
    solidBrush('#404040'),
    solidBrush('#000000'),
    noBrush,
    { ...blackPen, color: '#ffffff' },
    blackPen,
    noPen,
    ...stockFonts,
    // A brush and a pen whose colour programs may set. Drawings leave them as they are.
    whiteBrush,
    blackPen,
  ].map((tool, index) => [firstStockNumber + index, tool]),
)
