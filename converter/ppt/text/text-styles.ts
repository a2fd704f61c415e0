import { type ArtRecord, findRecord } from '../../art/records.ts'
import { attempt } from '../../attempt.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { deckRecord } from '../record-types.ts'
import { characterElement } from './character-element.ts'
import { type CharacterFormat, readCharacterFormat } from './character-format.ts'
import { Cursor } from './cursor.ts'
import { paragraphElement } from './paragraph-element.ts'
import { type ParagraphFormat, readParagraphFormat } from './paragraph-format.ts'
import { levelCount } from './ruler.ts'
import type { LookSource } from './text-color.ts'

/** What a text is for, by the number that files have for it. */
export const textKind = {
  title: 0,
  body: 1,
  other: 4,
  centredBody: 5,
  centredTitle: 6,
  halfBody: 7,
  quarterBody: 8,
} as const

/** Kinds that say only how they differ from another one. */
const bases: ReadonlyMap<number, number> = new Map([
  [textKind.centredBody, textKind.body],
  [textKind.centredTitle, textKind.title],
  [textKind.halfBody, textKind.body],
  [textKind.quarterBody, textKind.body],
])

export interface LevelFormat {
  readonly paragraph: ParagraphFormat
  readonly characters: CharacterFormat
}

/** How the texts of a master's slides look, by what they are for and how deep they stand in a list. */
export class TextStyles {
  readonly #masterRecords: readonly ArtRecord[]
  readonly #environment: readonly ArtRecord[]
  readonly #usual: LevelFormat
  readonly #levels = new Map<number, readonly LevelFormat[]>()
  readonly #listStyles = new WeakMap<LookSource, Map<number, XmlElement>>()

  /** `environment` has what holds for the whole deck. */
  constructor(masterRecords: readonly ArtRecord[], environment: readonly ArtRecord[]) {
    this.#masterRecords = masterRecords
    this.#environment = environment
    this.#usual = readUsualFormat(environment)
  }

  /** `kind` is one of `textKind`, `level` counts from 0. */
  formatAt(kind: number, level: number): LevelFormat {
    const levels = this.#levelsOf(kind)
    return levels[Math.min(level, levels.length - 1)]!
  }

  /** `a:lstStyle`, the same one for all texts of a kind. */
  listStyle(kind: number, source: LookSource): XmlElement {
    const known = this.#listStyles.get(source) ?? new Map<number, XmlElement>()
    this.#listStyles.set(source, known)
    let style = known.get(kind)
    if (!style) {
      const levels = this.#levelsOf(kind).map(({ paragraph, characters }, level) => {
        const look = {
          own: paragraph,
          whole: paragraph,
          characters: characterElement('a:defRPr', characters, source),
        }
        return paragraphElement(`a:lvl${level + 1}pPr`, look, source)
      })
      style = makeElement('a:lstStyle', {}, levels)
      known.set(kind, style)
    }
    return style
  }

  #levelsOf(kind: number): readonly LevelFormat[] {
    let levels = this.#levels.get(kind)
    if (!levels) {
      levels = attempt('A text style', () => this.#readLevels(kind)) ?? [this.#usual]
      this.#levels.set(kind, levels)
    }
    return levels
  }

  #readLevels(kind: number): LevelFormat[] {
    const base = bases.get(kind)
    const below = base === undefined ? undefined : this.#levelsOf(base)
    // What stands outside of frames looks as the deck says, not as its masters do.
    const places = [this.#masterRecords, this.#environment]
    if (kind === textKind.other) places.reverse()
    const record = places
      .map(records => findRecord(records, deckRecord.masterFormats, kind))
      .find(Boolean)
    const changes = record ? readChanges(record, below !== undefined) : []
    const levels: LevelFormat[] = []
    for (let level = 0; level < levelCount; level++) {
      const start = below
        ? below[Math.min(level, below.length - 1)]!
        : (levels.at(-1) ?? this.#usual)
      levels.push(joinFormats(start, changes[level]))
    }
    return levels
  }
}

function readUsualFormat(environment: readonly ArtRecord[]): LevelFormat {
  const paragraph = findRecord(environment, deckRecord.usualParagraphs)
  const characters = findRecord(environment, deckRecord.usualCharacters)
  return {
    // Two bytes without meaning stand first.
    paragraph:
      (paragraph &&
        attempt('The format of paragraphs', () =>
          readParagraphFormat(new Cursor(paragraph.content.from(2))),
        )) ||
      {},
    characters:
      (characters &&
        attempt('The format of characters', () =>
          readCharacterFormat(new Cursor(characters.content)),
        )) ||
      {},
  }
}

/** By level. Kinds that build on others leave levels out, and so number them. */
function readChanges({ content }: ArtRecord, areNumbered: boolean): LevelFormat[] {
  const changes: LevelFormat[] = []
  const cursor = new Cursor(content)
  const count = Math.min(cursor.u16(), levelCount)
  for (let index = 0; index < count && !cursor.isAtEnd; index++) {
    const level = areNumbered ? cursor.u16() : index
    const paragraph = readParagraphFormat(cursor)
    const characters = readCharacterFormat(cursor)
    if (level < levelCount) changes[level] = { paragraph, characters }
  }
  return changes
}

function joinFormats(below: LevelFormat, above: LevelFormat | undefined): LevelFormat {
  if (!above) return below
  return {
    paragraph: { ...below.paragraph, ...above.paragraph },
    characters: { ...below.characters, ...above.characters },
  }
}
