/*
 * Replaces each `LegacyHeading` with a paragraph that has the same content and carries the
 * heading's level and id as attributes.
 */
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { MigrationStep } from './migration-step.ts'
import { replaceNodeAt } from './node-replacement.ts'

/** Headings become paragraphs that say so. */
export class MergeHeadingParagraphStep extends MigrationStep {
  override applyMigration(doc: RootNode): RootNode {
    const positions: number[] = []
    doc.descendants((node, pos) => {
      if (node.is('LegacyHeading')) positions.push(pos)
    })
    return this.performReplacement(doc, positions, (current, pos) =>
      replaceNodeAt(current, pos, toParagraph),
    )
  }
}

function toParagraph({ schema, attrs, content }: Node): Node {
  // Levels count from 1 in headings but from 0 in `headingLevel`: "3" becomes 2. A missing,
  // unreadable or zero level is taken as 1 and becomes 0.
  const level = Number.parseInt(String(attrs.level), 10) || 1
  const heading = { ...attrs, headingId: attrs.orlihead, headingLevel: level - 1 }
  return schema.nodeType('paragraph').create(heading, content)
}

MergeHeadingParagraphStep.register('mergeHeadingParagraph')
