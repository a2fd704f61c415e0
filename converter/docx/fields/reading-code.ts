import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { type CodeRun, runOf } from './equation-code.ts'
import type { Look } from './equation-commands.ts'

/** "\o(\s\up 10(reading),word)": the reading stands 10 pt above the line */
const overWord = /\\o\s*(?:\\a[a-z]\s*)?\(\s*\\s\s*\\up\s*(\d+)\s*\(([^()]*)\)\s*[,;]([^()]*)\)/di

/** what `\* jc0` and so on stand for */
const aligns = ['center', 'distributeLetter', 'distributeSpace', 'left', 'right']

/**
 * Older files store the reading above a word as an `EQ` field that raises it over the word. Gives it in the form of newer
 * files (`w:ruby`), and undefined for other codes.
 */
export function readReadingCode(runs: readonly CodeRun[]): XmlElement | undefined {
  const code = runs.map(({ text }) => text).join('')
  const found = overWord.exec(code)
  const [, raise, reading, word] = found ?? []
  if (!reading || !word) return undefined
  const lookAt = (group: number) => lookOf(runs, found!.indices![group]![0])
  const size = /\\\*\s*hps(\d+)/i.exec(code)?.[1]
  const align = aligns[Number(/\\\*\s*jc(\d)/i.exec(code)?.[1] ?? 0)] ?? 'center'
  const small = size ? withSize(lookAt(2), size) : lookAt(2)
  return makeElement('w:ruby', {}, [
    makeElement('w:rubyPr', {}, [
      makeElement('w:rubyAlign', { 'w:val': align }),
      // in half-points
      makeElement('w:hpsRaise', { 'w:val': 2 * Number(raise) }),
    ]),
    makeElement('w:rt', {}, [runOf({ text: reading, look: small })]),
    makeElement('w:rubyBase', {}, [runOf({ text: word, look: lookAt(3) })]),
  ])
}

function lookOf(runs: readonly CodeRun[], at: number): Look {
  let end = 0
  for (const { text, look } of runs) {
    end += text.length
    if (at < end) return look
  }
  return undefined
}

function withSize(look: Look, halfPoints: string): XmlElement {
  const others = look ? elements(look).filter(({ name }) => name !== 'w:sz') : []
  return makeElement('w:rPr', {}, [...others, makeElement('w:sz', { 'w:val': halfPoints })])
}
