import type { SchemaSpec } from '#office/model/schema/schema-spec.ts'
import { ListParser } from '../lists/paste/list-parser.ts'
import { PseudoListItem } from '../lists/pseudo-list.ts'
import { blockMarks, characterMarks } from '../marks/marks.ts'
import { EquationType } from '../objects/equation.ts'
import { HardBreakType } from '../paragraph/hard-break.ts'
import { BasicParagraph } from '../paragraph/paragraph.ts'
import { TabType } from '../paragraph/tab.ts'
import { TextType } from '../paragraph/text.ts'
import { TextLineType } from '../paragraph/text-line.ts'
import { tableNodes } from '../tables/table-nodes.ts'
import { TableParser } from './table-parser.ts'

/**
 * What documents and presentations have in common. Each adds its name, version, root and own types. The order of
 * the nodes is that in which pasted elements are tried on them.
 */
export const baseSchemaSpec = {
  name: '',
  version: 0,
  nodes: {
    paragraph: { type: BasicParagraph, content: 'inline<_>*' },
    text: { type: TextType },
    hard_break: { type: HardBreakType },
    tab: { type: TabType },
    equation: { type: EquationType },
    ...tableNodes,
    text_line: { type: TextLineType, content: 'inline<_>*' },
    table_parser: { type: TableParser, content: 'basic_block* table basic_block*' },
    pseudo_list_item: { type: PseudoListItem },
  },
  groups: {
    basic_block: ['paragraph'],
    block: ['paragraph', 'table'],
    inline: ['text', 'hard_break', 'tab', 'equation'],
  },
  marks: characterMarks,
  attr_marks: blockMarks,
  parsers: { list: schema => new ListParser(schema.nodeType('paragraph') as BasicParagraph) },
} satisfies SchemaSpec
