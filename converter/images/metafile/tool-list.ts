import { blackPen, noBrush, noPen, plainFont, solidBrush, type Tool, whiteBrush } from './tools.ts'

/** The older format has 16 bits for the number of a tool. */
const highestNumber = 0xffff

/** The pens, brushes and fonts of a drawing, which its commands name by number. */
export class ToolList {
  readonly #tools = new Map<number, Tool>()
  /** No number below it is free. */
  #freeNumber = 0

  set(number: number, tool: Tool): void {
    this.#tools.set(number, tool)
  }

  /** Under the first free number, as the older format wants it. */
  add(tool: Tool): void {
    while (this.#tools.has(this.#freeNumber)) this.#freeNumber += 1
    if (this.#freeNumber <= highestNumber) this.#tools.set(this.#freeNumber, tool)
  }

  delete(number: number): void {
    this.#tools.delete(number)
    this.#freeNumber = Math.min(this.#freeNumber, number)
  }

  find(number: number): Tool | undefined {
    return this.#tools.get(number) ?? stockTools.get(number)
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
