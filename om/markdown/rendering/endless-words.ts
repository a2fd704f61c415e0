import { startsLine } from '../copying/plain-text.ts'

/**
 * Letters of scripts such as Arabic, whose shapes depend on their neighbours, or Thai, whose words end where a dictionary
 * says. For each line, browsers go through all of them up to the next place where a line may end, which takes long where
 * there is none. Latin letters take them no time.
 */
const letters = /[\u0300-\u1fff\ua800-\uabff\u200c\u200d]+/

/** Such letters, and where lines end without a dictionary: at spaces, hyphens and signs of East Asia. */
const lettersOrEnds = new RegExp(
  `${letters.source}|${/[-\s\u00ad\u200b\u2e80-\ua4cf\uac00-\ud7ff\uf900-\ufaff\uff00-\uffef]+/.source}`,
  'g',
)

/** Letters. No text that is meant to be read has as many without a space. */
const longestWord = 2000
/** A longer word gets a break after each so many letters, or a few more */
const partLength = 200

/** Marks stay with their letter. */
const letterStart = /(?<!\u200d)[^\p{M}\u200d]/gu

let wordSegmenter: Intl.Segmenter | undefined

/** Lets lines end within endless words: where the dictionary knows the end of a word, or else between any two letters. */
export function breakEndlessWords(content: DocumentFragment): void {
  if (content.textContent.search(letters) < 0) return
  const nodes = document.createTreeWalker(content, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT)
  // Both count on from text to text: a word that is partly bold has several.
  let letterCount = 0
  let countSinceBreak = 0
  while (nodes.nextNode()) {
    const node = nodes.currentNode
    if (node instanceof Element && startsLine(node)) letterCount = countSinceBreak = 0
    if (!(node instanceof Text)) continue
    const breaks: number[] = []
    for (const { 0: part, index } of node.data.matchAll(lettersOrEnds)) {
      if (!letters.test(part)) {
        letterCount = countSinceBreak = 0
        continue
      }
      const end = index + part.length
      letterCount += part.length
      const wanted = index + Math.max(0, partLength - countSinceBreak)
      const found = letterCount > longestWord ? findBreaks(node.data, index, wanted, end) : []
      countSinceBreak = found.length > 0 ? end - found.at(-1)! : countSinceBreak + part.length
      breaks.push(...found)
    }
    insertBreaks(node, breaks)
  }
}

/** Offsets of breaks between `start` and `end`. The first is at `wanted`, or where the word around it begins. */
function findBreaks(text: string, start: number, wanted: number, end: number): number[] {
  const breaks: number[] = []
  let last = start
  for (let next = wanted; next < end; next = last + partLength) {
    const word = wordStart(text.slice(last, Math.min(end, next + partLength)), next - last)
    letterStart.lastIndex = next
    last = word > 0 ? last + word : (letterStart.exec(text)?.index ?? end)
    if (last >= end) break
    breaks.push(last)
  }
  return breaks
}

/** Where the word around the offset begins; 0 if that is the text's first word. */
function wordStart(text: string, offset: number): number {
  // The letters choose the dictionary, whatever the language is.
  wordSegmenter ??= new Intl.Segmenter('th', { granularity: 'word' })
  return wordSegmenter.segment(text).containing(offset)?.index ?? 0
}

/** The node keeps the last part: whoever walks through the texts goes on behind it. */
function insertBreaks(text: Text, offsets: readonly number[]): void {
  if (offsets.length === 0) return
  const parts: (string | Element)[] = []
  let start = 0
  for (const offset of offsets) {
    if (offset > start) parts.push(text.data.slice(start, offset))
    parts.push(document.createElement('wbr'))
    start = offset
  }
  text.before(...parts)
  text.data = text.data.slice(start)
}
