import type { Slots, VNode } from 'vue'
import { Icon } from '../icon/icon.tsx'

interface EntryContent {
  readonly icon?: object
  readonly title?: string
  readonly desc?: string
  /** The title is markup that the caller has built. */
  readonly useHtml: boolean
  /** Stands after the content of the slot "suffix". */
  readonly suffix?: VNode | false
}

/**
 * The line that entries of every kind show: icon, title, description and, at the end, a suffix. The
 * title's element becomes `$refs.title` of the entry, whose tooltip asks whether it is cut off.
 */
export function entryContent(
  { icon, title, desc, useHtml, suffix }: EntryContent,
  slots: Slots,
): (VNode | VNode[] | false | undefined)[] {
  const text = useHtml ? { innerHTML: title } : { textContent: title }
  return [
    icon && <Icon {...icon} />,
    slots.title?.() ?? <span ref="title" class="title" {...text} />,
    desc ? <span class="desc">{desc}</span> : undefined,
    (slots.suffix || suffix) && (
      <div class="item-suffix">
        {slots.suffix?.()}
        {suffix}
      </div>
    ),
  ]
}
