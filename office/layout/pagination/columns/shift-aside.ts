import { ensureRecord, peekRecord } from '#office/view/core/pm-element/element-record.ts'

/**
 * Moves a block to its column, which begins so many px beside the first one. It stays as wide as it is, and keeps the
 * margins that a table has beside itself.
 */
export function shiftAside(block: Element, px: number): void {
  const by = px - (peekRecord(block)?.aside ?? 0)
  if (by === 0) return
  ensureRecord(block).aside = px
  const { style } = block as HTMLElement
  style.marginLeft = `${(Number.parseFloat(style.marginLeft) || 0) + by}px`
  style.marginRight = `${(Number.parseFloat(style.marginRight) || 0) - by}px`
  // Some drawings of the block stay where they are.
  style.setProperty('--orli-o-column-left', `${px}px`)
}
