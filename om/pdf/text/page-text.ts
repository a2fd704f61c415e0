import { normalizeUnicode, type PDFDocumentProxy, type PDFPageProxy } from 'pdfjs-dist'
import { placeLateMarks } from './late-marks.ts'
import type { TextPart } from './line-places.ts'
import { ReadingOrder } from './reading-order.ts'
import { mostSorted, unscramble } from './scrambled-pages.ts'

type TextStream = ReturnType<PDFPageProxy['streamTextContent']>
type TextOptions = Parameters<PDFPageProxy['getTextContent']>[0]
type TextContent = Awaited<ReturnType<PDFPageProxy['getTextContent']>>

/** Symbol fonts have the usual marks of lists at codes for private use, which other fonts show as an empty box. */
const listMarks = new Map([
  ['\uf0b7', '•'],
  ['\uf0a7', '▪'],
])

function withListMarks(items: readonly TextPart[]): readonly TextPart[] {
  return items.map(item => {
    const mark = 'str' in item && listMarks.get(item.str.trim())
    return mark ? { ...item, str: item.str.replace(/\S/, mark) } : item
  })
}

const inOrder = (parts: readonly TextPart[]) => placeLateMarks(unscramble(parts))

/** The text for a page's layer. `readPage` has to give the same letters, as the search counts by them. */
export function inReadingOrder(text: TextStream): TextStream {
  const order = new ReadingOrder()
  const read = (content: TextContent): TextContent => ({
    ...content,
    items: [...order.take(withListMarks(content.items))],
  })
  /** Null for a page with too many pieces to wait for */
  let held: TextContent[] | null = []
  let pieces = 0
  return text.pipeThrough(
    new TransformStream<TextContent, TextContent>({
      transform(content, controller) {
        held?.push(content)
        pieces += content.items.length
        if (held && pieces <= mostSorted) return
        for (const each of held ?? [content]) controller.enqueue(read(each))
        held = null
      },
      flush(controller) {
        for (const content of held ? contentsInOrder(held) : []) controller.enqueue(read(content))
        controller.enqueue({ items: [...order.finish()], styles: {}, lang: null })
      },
    }),
  )
}

/** In the same portions, if nothing is to be put in order. */
function contentsInOrder(contents: readonly TextContent[]): readonly TextContent[] {
  const parts = contents.flatMap(({ items }) => items)
  const items = inOrder(parts)
  if (items === parts) return contents
  const styles = Object.assign({}, ...contents.map(content => content.styles))
  return [{ items: [...items], styles, lang: contents[0]!.lang }]
}

/** The text of a page as its layer has it. */
export async function readPage(page: PDFPageProxy, options?: TextOptions): Promise<TextContent> {
  const content = await page.getTextContent(options)
  const order = new ReadingOrder()
  const items = content.items.length > mostSorted ? content.items : inOrder(content.items)
  return { ...content, items: [...order.take(withListMarks(items)), ...order.finish()] }
}

/** The text of a page as it is copied. Empty for a page that can't be read. */
export async function readPlainText(doc: PDFDocumentProxy, index: number): Promise<string> {
  try {
    const page = await doc.getPage(index + 1)
    const { items } = await readPage(page, { disableNormalization: true })
    const pieces = items.map(item => ('str' in item ? item.str + (item.hasEOL ? '\n' : '') : ''))
    return toPlainText(pieces.join(''))
  } catch (error) {
    console.warn(`The text of page ${index + 1} can't be read.`, error)
    return ''
  }
}

/** Without signs that fonts put in place of letters. */
export const toPlainText = (text: string): string => normalizeUnicode(text).replaceAll('\0', '')
