/*
 * Writes the styles given in the step's options onto the paragraphs of the document's
 * `style_editor`. One that is there is restyled in place; otherwise a filled one is created,
 * styled and inserted at the offset of `edit_area`. Only the insertion moves positions, so only
 * then is there a position map. The styles are part of the step's JSON, so that a step read back
 * does the same.
 */
import { own } from '#common/own.ts'
import type { StepJson } from '#office/editing/steps/step.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { MarkJson } from '#office/model/marks/mark-json.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { isRecord } from '#office/model/values/records.ts'
import { headingConfigs } from '../../paragraph/heading-configs.ts'
import type { MigrationOptions } from '../json/json-doc-migrator.ts'
import {
  formerLineHeight,
  normalizeLineHeight,
  normalizePixelLength,
} from '../legacy/old-lengths.ts'
import { MigrationStep } from './migration-step.ts'
import { replaceNodeAt } from './node-replacement.ts'

const marksByStyleKey: ReadonlyMap<string, string> = new Map([
  ['bold', 'strong'],
  ['italic', 'em'],
  ['fontsize', 'font_size'],
  ['fontfamily', 'font_family'],
  ['color', 'color'],
  ['bgcolor', 'background_color'],
  ['underline', 'underline'],
])

/** Positions of a style editor with an empty paragraph for each style. Every node has two of its own. */
const styleEditorSize = 2 + 2 * headingConfigs.length

/** Styles were kept apart from the document, by the tags of text and headings. They move into it. */
export class InheritCustomStyleStep extends MigrationStep {
  /**
   * Undefined when the options hold no record; the paragraphs then still get the default line
   * height.
   */
  readonly #style: AttrValues | undefined

  constructor(version: number, options: MigrationOptions = {}) {
    super(version, options)
    this.#style = isRecord(options.style) ? options.style : undefined
  }

  override applyMigration(doc: RootNode): RootNode {
    const present = doc.queryChildOffset('style_editor')
    if (present !== -1) {
      return this.performReplacement(doc, [present], (current, pos) =>
        replaceNodeAt(current, pos, node => this.#restyle(node)),
      )
    }
    const pos = doc.queryChildOffset('edit_area', true)
    const created = doc.schema.nodeType('style_editor').createFilled()
    return doc.replace(pos, pos, Slice.from(this.#restyle(created)))
  }

  #restyle(styleEditor: Node): Node {
    return styleEditor.copy(
      styleEditor.childs.map((paragraph, i) => {
        // Paragraphs pair with the heading configs by index; one beyond the last config stays as
        // it is.
        const tag = headingConfigs[i]?.tag
        return tag ? paragraph.copyWithAttrs(readStyle(own(this.#style ?? {}, tag))) : paragraph
      }),
    )
  }

  override getMigrationPosMap(doc: RootNode): ReplacePosMap | null {
    // Restyling changes attributes alone, so no position moves.
    if (doc.queryChild('style_editor')) return null
    // Start, old size, new size: nothing goes and a whole editor comes in. The size holds only
    // while `createFilled` makes one empty paragraph for each config; three configs would give 2 +
    // 2 * 3 = 8.
    return ReplacePosMap.create([doc.queryChildOffset('edit_area', true), 0, styleEditorSize])
  }

  override toJSON(): StepJson {
    const style = this.#style
    return { ...super.toJSON(), ...(style && { migration_options: { style } }) }
  }
}

/** What a style says of its paragraph; null clears. */
function readStyle(style: unknown): AttrValues {
  // Anything but a record counts as a style that says nothing.
  const { attrs, marks } = isRecord(style) ? style : {}
  const spacing = isRecord(attrs) && {
    paddingTop: normalizePixelLength(attrs.paddingTop),
    paddingBottom: normalizePixelLength(attrs.paddingBottom),
  }
  // Without `attrs` the paddings are left out, as spreading false adds nothing, but a line height
  // is always written.
  return {
    ...spacing,
    lineHeight:
      (isRecord(attrs) ? normalizeLineHeight(attrs.lineHeight) : null) ?? formerLineHeight,
    ...(isRecord(marks) && { textMarks: readMarks(marks) }),
  }
}

function readMarks(marks: AttrValues): readonly MarkJson[] {
  // Unknown keys and false values drop out, and true becomes a mark without a value: `{ bold:
  // true, italic: false, color: 'red' }` gives `strong` and `color` with the value 'red'.
  return Object.entries(marks).flatMap(([key, value]) => {
    const name = marksByStyleKey.get(key)
    if (!name || value === false) return []
    return value === true ? { _: name } : { _: name, value }
  })
}

InheritCustomStyleStep.register('inheritCustomStyle')
