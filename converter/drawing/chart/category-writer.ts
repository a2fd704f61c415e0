import { writeNumber } from '#office/drawing/chart/number-shape.ts'
import { plainNumbers, readNumberShape } from './number-shape.ts'

/** Writes categories and names as their cells show them: numbers in a format, texts as they are. */
export function categoryWriter(code?: string): (text: string) => string {
  const shape = readNumberShape(code) ?? plainNumbers
  return text => (text.trim() === '' ? text : (writeNumber(Number(text), shape) ?? text))
}
