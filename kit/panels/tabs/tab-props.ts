import { buildProps } from '#kit/core/props.ts'

/** What the head of a tab shows */
export interface TabHead {
  /** Becomes part of element ids, so no two tabs of a page should share one. */
  readonly tabKey: string
  readonly tab?: string
  readonly disabled?: boolean
  readonly hidden?: boolean
  /** Place among the heads; equal ones stand in the order in which they came. */
  readonly order?: number
  /** A dot says that something in the tab is wrong. */
  readonly error?: boolean
}

export const tabPaneProps = buildProps({
  tabKey: { type: String, required: true },
  tab: String,
  disabled: Boolean,
  hidden: Boolean,
  order: { type: Number, default: 0 },
  error: Boolean,
  /** Tells the tabs when the content is scrolled to an end. */
  detectScroll: { type: Boolean, default: true },
  /** Stays in view beside the active tab. */
  alwaysActive: Boolean,
})
