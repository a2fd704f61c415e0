/*
 * Turns control words into calls on a `Story`: each entry ends a paragraph, cell or row, or puts
 * an element or a field among its runs, with the look that the caller passes.
 */
import { makeElement } from '../xml/make-element.ts'
import type { Story } from './story.ts'
import type { CharacterFormat } from './text/character-format.ts'
import type { ParagraphFormat } from './text/paragraph-format.ts'

/** How what comes next looks. */
interface Look {
  readonly characters: CharacterFormat
  readonly paragraph: ParagraphFormat
}

type StoryAction = (story: Story, look: Look) => void

const add = (name: string, attributes: Readonly<Record<string, string>> = {}): StoryAction => {
  return (story, { characters }) => story.runs.addElement(makeElement(name, attributes), characters)
}
/**
 * Serves both the plain and the nested word, since the depth of the table comes from
 * `paragraph.depth` and not from the word.
 */
const endCell: StoryAction = (story, { paragraph, characters }) =>
  story.endCell(paragraph, characters)
const endRow: StoryAction = (story, { paragraph }) => story.endRow(paragraph)

/** The words that stand for something in the text itself. */
export const storyActions: ReadonlyMap<string, StoryAction> = new Map<string, StoryAction>([
  ['par', (story, { paragraph, characters }) => story.endParagraph(paragraph, characters)],
  ['cell', endCell],
  ['nestcell', endCell],
  ['row', endRow],
  ['nestrow', endRow],
  ['tab', add('w:tab')],
  ['line', add('w:br')],
  ['page', add('w:br', { 'w:type': 'page' })],
  ['column', add('w:br', { 'w:type': 'column' })],
  ['chftn', add('w:footnoteRef')],
  [
    'chpgn',
    (story, { characters }) => {
      // The order matters: the "1" has to follow the separator as the field's result, or
      // `endField` would take the separator out.
      story.runs.beginField('PAGE', characters)
      story.runs.addText('1', characters)
      story.runs.endField(characters)
    },
  ],
])
