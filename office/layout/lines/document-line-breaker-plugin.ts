import type { InlineItem } from '#common/text/lines/inline-items.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { sizedItem } from './inline-item-manager.ts'
import { LineBreakerPlugin } from './line-breaker-plugin.ts'

/**
 * A font that stands in for a missing one is as wide on average, but some words come out wider, by up to this share of
 * their width. On slides the converter makes letters smaller instead.
 */
const standInOverhang = 0.05

export class DocumentLineBreakerPlugin extends LineBreakerPlugin {
  override getWordOverhang(): number {
    return standInOverhang
  }

  override createRawInlineItem(node: Node): InlineItem {
    if (node.is('PageNumberText')) return { type: 'object', inlineText: '0' }
    if (!node.is('Image') || !node.is('InlineObject')) return super.createRawInlineItem(node)
    const fileType = node.getAttrValue<string>('file_type') ?? 'binary'
    if (fileType !== 'binary') return sizedItem(node)
    // Any file but a picture is drawn as its name, which is in `alt` (`ImageType`).
    const text = node.getAttrValue('file_id') ? node.getAttrValue<string>('alt') : null
    return { type: 'object', inlineText: text ?? '', border: sizedItem(node).border }
  }
}
