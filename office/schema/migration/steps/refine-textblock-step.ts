import { own } from '#common/own.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { paragraphState } from '../../node-state.ts'
import { baseIndent } from '../../paragraph/indents.ts'
import { formerLineHeight } from '../legacy/old-lengths.ts'
import { MigrationStep } from './migration-step.ts'
import { replaceNodeAt } from './node-replacement.ts'

export interface TextblockRefinement {
  readonly node: Node
  readonly pos: number
  readonly attrs: AttrValues | null
  /** a font size for the text that has none */
  readonly mark: Mark | null
}

/**
 * Text without a font size had that of its paragraph mark, and paragraphs without a line height had `formerLineHeight`. Now
 * the text and the paragraph say so themselves. Indents get the names that they have today.
 */
export class RefineTextblockStep extends MigrationStep {
  /** No position changes, so all can be replaced at once, however few there are. */
  override shouldBatchReplacement(): boolean {
    return true
  }

  protected collectActions(doc: RootNode): readonly TextblockRefinement[] {
    const fontSize = doc.schema.markType('font_size')
    const actions: TextblockRefinement[] = []
    doc.descendants((node, pos) => {
      if (!node.is('BasicParagraph')) return
      const attrs = refineAttrs(node)
      const mark = node.childCount > 0 ? fontSize.findFromSet(node.textMarks) : null
      if (attrs || mark) actions.push({ node, pos, attrs, mark })
    })
    return actions
  }

  override applyMigration(doc: RootNode): RootNode {
    return this.performReplacement(
      doc,
      this.collectActions(doc),
      (current, { pos, attrs, mark }) => {
        const node = current.nodeAt(pos)!
        const children = node.childs.map(child => addFontSize(child, mark))
        const isSame = !attrs && children.every((child, i) => child === node.child(i))
        return isSame ? null : replaceNodeAt(current, pos, () => node.copy(children, attrs))
      },
    )
  }
}

function refineAttrs(node: Node): AttrValues | null {
  const { attrs } = node
  // Styles always have a line height.
  const isSpaced = own(attrs, 'lineHeight') != null || paragraphState(node).inherited_css_attrs
  const lineHeight = isSpaced ? null : { lineHeight: formerLineHeight }
  if (own(attrs, 'paddingLeft') == null && own(attrs, 'textIndent') == null) return lineHeight

  const padding = Number(node.getAttrValue('paddingLeft'))
  const firstLine = node.getAttrValue('textIndent') ? baseIndent : 0
  return {
    ...lineHeight,
    paddingLeft: null,
    textIndent: null,
    indentLeft: node.getAttrValue<number>('indentLeft')! + padding,
    indentFirst: node.getAttrValue<number>('indentFirst')! + padding + firstLine,
  }
}

function addFontSize(child: Node, mark: Mark | null): Node {
  const hasOwnSize = child.marksRaw.some(({ type }) => type === mark?.type)
  return mark && !hasOwnSize ? child.mark(mark.addToSet(child.marksRaw)) : child
}

RefineTextblockStep.register('refineTextblock')
