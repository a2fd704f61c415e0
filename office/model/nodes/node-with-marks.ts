import type { MarkJsonSet } from '../marks/mark-json.ts'
import type { MarkSet } from '../marks/mark-set.ts'
import type { NodeType } from '../schema/node-type.ts'
import { TypedValue } from '../schema/typed-value.ts'
import { emptyArray } from '../values/empty.ts'
import { ContentMixin } from './content-mixin.ts'

/** The marks of a node, and those that it gives its text and its list's marker: its own (`raw`), or all that are in effect. */
export abstract class NodeWithMarks extends ContentMixin(TypedValue<NodeType>) {
  abstract readonly marksRaw: MarkSet
  abstract getState<V = unknown>(key: string): V | undefined

  /** The marks in effect: those of the node and what it inherits. */
  get marks(): MarkSet {
    return this.getState<MarkSet>('marks') ?? this.marksRaw
  }

  set marks(_marks: MarkSet) {
    throw new Error('Cannot directly set marks.')
  }

  getMarks(raw = false): MarkSet {
    return raw ? this.marksRaw : this.marks
  }

  /** The style that a block gives its text, apart from what it inherits. */
  get textMarksRawJSON(): MarkJsonSet {
    return this.getAttrValue<MarkJsonSet>('textMarks') ?? emptyArray
  }

  get textMarksJSON(): MarkJsonSet {
    return this.getState<MarkJsonSet>('text_marks_json') ?? this.textMarksRawJSON
  }

  get textMarksRaw(): MarkSet {
    return this.schema.marksFromJSON(this.textMarksRawJSON)
  }

  get textMarks(): MarkSet {
    return this.getState<MarkSet>('text_marks') ?? this.textMarksRaw
  }

  getTextMarksJSON(raw = false): MarkJsonSet {
    return raw ? this.textMarksRawJSON : this.textMarksJSON
  }

  getTextMarks(raw = false): MarkSet {
    return raw ? this.textMarksRaw : this.textMarks
  }

  /** The style of a list item's marker. */
  get listMarksRawJSON(): MarkJsonSet {
    return this.getAttrValue<MarkJsonSet>('listMarks') ?? emptyArray
  }

  get listMarksJSON(): MarkJsonSet {
    return this.getState<MarkJsonSet>('list_marks_json') ?? this.listMarksRawJSON
  }

  get listMarksRaw(): MarkSet {
    return this.schema.marksFromJSON(this.listMarksRawJSON)
  }

  get listMarks(): MarkSet {
    return this.getState<MarkSet>('list_marks') ?? this.listMarksRaw
  }

  getListMarksJSON(raw = false): MarkJsonSet {
    return raw ? this.listMarksRawJSON : this.listMarksJSON
  }

  getListMarks(raw = false): MarkSet {
    return raw ? this.listMarksRaw : this.listMarks
  }
}
