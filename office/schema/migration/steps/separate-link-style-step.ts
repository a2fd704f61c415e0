import { addToSet, type MarkSet } from '#office/model/marks/mark-set.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { MarksMigrationStep } from './marks-migration-step.ts'

/** as links looked then, whatever they look like today */
const linkStyle = [
  ['color', { value: '#0F7BE9' }],
  ['underline', null],
] as const

/** Links looked like links by themselves; now they are coloured and underlined like other text. */
export class SeparateLinkStyleStep extends MarksMigrationStep {
  protected override migrateMarks(marks: MarkSet, { schema }: Node): MarkSet {
    const has = (name: string) => marks.some(({ type }) => type.name === name)
    if (!has('link')) return marks
    return linkStyle.reduce<MarkSet>((set, [name, attrs]) => {
      const type = has(name) ? undefined : schema.maybeMarkType(name)
      return type ? addToSet(type.create(attrs), set) : set
    }, marks)
  }
}

SeparateLinkStyleStep.register('separateLinkStyle')
