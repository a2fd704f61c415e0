import { makeFormData } from '../form-blank.ts'
import { nowhere } from './destination.ts'
import { type Field, type GroupStart, readText } from './group.ts'
import { FormReader } from './text/form-reader.ts'

/** A field consists of a group with its instruction and one with its result. Blanks of forms are described in the former. */
const startField: GroupStart = group => {
  const field: Field = { isOpen: false }
  group.field = field
  group.onEnd = () => {
    if (field.isOpen) group.story.runs.endField(group.characters)
  }
}

const startInstruction: GroupStart = group => {
  readText(group, instruction => {
    if (!group.field || group.field.isOpen) return
    group.field.isOpen = true
    group.field.isForShape = /^\s*SHAPE\b/i.test(instruction)
    group.story.runs.beginField(instruction, group.characters, group.field.form)
  })
}

const startForm: GroupStart = group => {
  const { field } = group
  const form = new FormReader()
  group.destination = form
  group.onEnd = () => {
    if (field) field.form = makeFormData(form)
  }
}

const startFormEntry: GroupStart = group => {
  const { destination } = group
  if (destination instanceof FormReader) readText(group, text => destination.entries.push(text))
  else group.destination = nowhere
}

/** What begins a field or a part of one, by the word that says so. */
export const fieldGroups: readonly (readonly [word: string, start: GroupStart])[] = [
  ['field', startField],
  ['fldinst', startInstruction],
  ['formfield', startForm],
  ['ffl', startFormEntry],
]
