import { ptFromPx } from '#common/css-units.ts'
import { arabicLetter } from '#common/text/characters/right-to-left-letters.ts'
import { startOfText } from '#common/text/code-points.ts'
import type { Relationship } from '../../container/office-package.ts'
import { hasHebrew, hebrewFont } from '../../fonts/hebrew-font.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { type AffordableRuns, letterWidth } from './affordable-runs.ts'
import { equationRuns } from './equation-runs.ts'
import { levelLetters } from './level-letters.ts'
import { fontOf, marksOf, usualSize } from './marks.ts'
import type { ParagraphProperties } from './paragraph-properties.ts'
import { readRuns, type TextRun } from './read-runs.ts'
import type { RunProperties } from './run-properties.ts'
import { spreadSigns } from './spread-signs.ts'
import type { TextSource } from './text-source.ts'
import { textWidth } from './text-width.ts'

interface RunSurroundings {
  readonly relationships: ReadonlyMap<string, Relationship> | undefined
  /** what the page has room for; undefined for a text that nobody sees */
  readonly affordable: AffordableRuns | undefined
  /** whether it isn't the engine that draws the text */
  readonly isDrawnApart: boolean
  /** how much the author's program shrank the text to fit */
  readonly fontScale: number
}

/** px that a text may take up in one line; a slide full of the smallest letters that one can read has less */
const longestText = 400_000

/** Reads the runs of a text's paragraphs as they are drawn: one paragraph after the other, as far as there is room. */
export class ShownRuns {
  readonly #source: TextSource
  readonly #surroundings: RunSurroundings
  /** px that are left of `longestText` */
  #room = longestText

  constructor(source: TextSource, surroundings: RunSurroundings) {
    this.#source = source
    this.#surroundings = surroundings
  }

  read(paragraph: XmlElement, { run: usual, readsLeft }: ParagraphProperties): TextRun[] {
    const runs = levelLetters(
      readRuns(paragraph, usual, this.#source, this.#surroundings.relationships),
    )
    const isJoined = runs.some(({ text }) => arabicLetter.test(text))
    const shown = runs.flatMap(run => {
      const { equation, text, look } = run
      if (equation) {
        const parts = this.#readEquation(equation, look)
        const [first] = parts
        if (!readsLeft || !first) return parts
        const mark = { text: leftToRightMark, look: first.look }
        return [mark, ...parts, mark]
      }
      const fitted = this.fit(look)
      const drawn = { ...run, look: isJoined ? withJoinedLetters(text, fitted) : fitted }
      return spreadSigns(drawn)
        .flatMap(one => this.#cut(one))
        .flatMap(one => this.#surroundings.affordable?.cut(one) ?? [one])
    })
    // Only the engine has the font for Hebrew words, not the pictures that texts are drawn into.
    if (this.#surroundings.isDrawnApart) return shown
    return shown.map(run => (hasHebrew(run.text) ? { ...run, look: inHebrewFont(run.look) } : run))
  }

  #readEquation(holder: XmlElement, usual: RunProperties): TextRun[] {
    if (this.#surroundings.affordable?.addEquation(holder) === false) return []
    const runs = equationRuns(holder, usual, this.#source, look => this.fit(look))
    return runs.flatMap(run => this.#cut(run))
  }

  /** Leaves out what goes beyond `longestText`: nobody sees it, but each of its letters may take a line. */
  #cut(run: TextRun): TextRun[] {
    if (this.#room <= 0) return []
    const letter = letterWidth(run.look)
    const fitting = Math.ceil(this.#room / letter)
    this.#room -= run.text.length * letter
    return [run.text.length > fitting ? { ...run, text: startOfText(run.text, fitting) } : run]
  }

  /** A look in the size to which the author's program shrank the text. */
  fit(run: RunProperties): RunProperties {
    const { fontScale } = this.#surroundings
    const size = (run.size ?? usualSize) * fontScale
    return fontScale === 1 ? run : { ...run, size, isShrunk: true }
  }
}

/**
 * Browsers leave joined letters where they are, whatever space a text asks for between them. Those that should be
 * closer are drawn a little smaller, so that their lines end where their author saw them end.
 */
function withJoinedLetters(text: string, look: RunProperties): RunProperties {
  const { size = usualSize, spacing = 0 } = look
  if (!spacing) return look
  const plain = { ...look, spacing: undefined }
  const width = ptFromPx(textWidth(text, marksOf(plain)))
  const closer =
    spacing < 0 && width > 0 ? Math.max(-mostCloser, (spacing * text.length) / width) : 0
  return { ...plain, size: size * (1 + closer) }
}

/** as a share of their size */
const mostCloser = 0.2

function inHebrewFont(look: RunProperties): RunProperties {
  const font = fontOf(look)
  const latin = hebrewFont(font)
  return latin === font ? look : { ...look, latin, complexScript: latin }
}

/** Stands before and behind an equation in right-to-left text, as equations always run to the right. */
const leftToRightMark = '\u200e'
