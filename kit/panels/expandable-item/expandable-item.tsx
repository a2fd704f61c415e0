/*
 * Renders a row with icon, title and status, and below it details that slide open and shut. The
 * state shown is `isOpen`, the item's own copy: the property `expanded` sets it at creation and at
 * each later change, `toggle` flips it for a person, and a ban on opening sets it to false. Clicks
 * on the arrow, double clicks and keys all end in `toggle`, the only place that emits
 * `update:expanded`. The deprecated status properties still work: they are turned into a caption
 * or an icon name at render time, and reported once in `created`.
 */
import { defineComponent, type PropType, withDirectives } from 'vue'
import { SlideUpDownTransition } from '#kit/controls/expand/slide-up-down-transition.tsx'
import { deprecate } from '#kit/core/console.ts'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { isPressByKey } from '#kit/core/dom/click-by-key.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconDataviewChevronDown, vIconDataviewChevronUp } from '#kit/core/icon/icon-registry.ts'
import { sanitizeMarkup } from '#kit/core/text/sanitize-markup.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import '#kit/core/theme.css'
import './expandable-item.css'

// Registered at import, so that both names are known before `renderToggle` asks for one of them.
registerIcon('expandable-item-up', vIconDataviewChevronUp)
registerIcon('expandable-item-down', vIconDataviewChevronDown)

/**
 * A caption with more than plain text. Without `format` the text is shown literally, markup
 * included; 'html' is sanitized first.
 */
export interface Caption {
  readonly text?: string
  readonly format?: 'text' | 'html'
  /** True: the text itself. Another text only shows where the caption is cut off. */
  readonly tip?: boolean | string | Exclude<TooltipValue, string | false>
}

const captionProp = { type: [String, Object] as PropType<string | Caption>, default: undefined }
const iconNameProp = {
  type: [String, Boolean] as PropType<string | false | null>,
  default: false as const,
}

/** Deprecated properties, and what says the same now */
const olderProps = {
  statusIconCls: 'statusIcon',
  summaryStatus: 'summary',
  summaryStatusTip: 'summary',
  enableStatusTip: 'summary',
} as const

/**
 * Turns a caption's `tip` into what the tooltip directive takes. With the text 'Ready', true gives
 * 'Ready', 'All disks' gives that content only where the caption is cut off, and undefined or ''
 * gives false, so no tooltip. An object passes unchanged.
 */
function tipOf({ text, tip }: Caption): TooltipValue {
  if (!tip) return false
  if (tip === true) return text ?? false
  return typeof tip === 'string' ? { content: tip, overflowOnly: true } : tip
}

/** A row that says how something is, and opens for the details. */
export const ExpandableItem = defineComponent({
  name: 'ExpandableItem',
  props: {
    icon: iconNameProp,
    /** A small one, over the item's icon */
    statusIcon: iconNameProp,
    title: captionProp,
    summary: captionProp,
    expanded: { type: Boolean, default: true },
    /** By default, an item that has details */
    expandable: { type: Boolean, default: undefined },
    /** The item is grey. It only opens where `allowExpand` says so. */
    disabled: {
      type: [Boolean, Object] as PropType<boolean | { readonly allowExpand?: boolean }>,
      default: false,
    },
    statusIconCls: String,
    summaryStatus: String,
    summaryStatusTip: { type: [String, Object] as PropType<Caption['tip']>, default: undefined },
    enableStatusTip: Boolean,
  },
  emits: eventNames('update:expanded'),
  // The watcher of `expanded` is immediate and sets `isOpen` before the first render, so false is
  // never shown for an item that starts open. The id must differ for each item, since the arrow
  // takes its accessible name from the title through it.
  data: () => ({ isOpen: false, titleId: `expandable-item-${uuid()}` }),
  computed: {
    // An object forbids opening unless `allowExpand` is exactly true: `{}` forbids it, `{
    // allowExpand: true }` leaves the item grey but lets it open.
    isOpeningDisabled(): boolean {
      const { disabled } = this
      return typeof disabled === 'object' ? disabled.allowExpand !== true : disabled
    },
    // Any of the three older properties takes the place of `summary` as a whole; the two are not
    // merged. With `enableStatusTip` and no tip of its own, the text becomes the tip: 'Ready'
    // gives `{ text: 'Ready', tip: 'Ready' }`, which `tipOf` shows only on overflow.
    statusCaption(): string | Caption | undefined {
      const { summaryStatus: text, summaryStatusTip: tip, enableStatusTip } = this
      if (text === undefined && tip === undefined && !enableStatusTip) return this.summary
      return { text, tip: enableStatusTip && (tip ?? text) }
    },
  },
  watch: {
    expanded: {
      immediate: true,
      handler(expanded: boolean) {
        this.isOpen = expanded && !this.isOpeningDisabled
      },
    },
    // Needed beside the watcher of `expanded`, which doesn't run when only `disabled` changes.
    isOpeningDisabled(isDisabled: boolean) {
      // Once it may open again, that is left to the person, or to the next change of `expanded`.
      if (isDisabled) this.isOpen = false
    },
  },
  created() {
    for (const [name, newName] of Object.entries(olderProps)) {
      // Only truthy values are reported, so an absent property, false or '' stays quiet.
      if (Reflect.get(this, name)) deprecate(name, newName, this)
    }
  },
  methods: {
    // A method and not a computed value, because `$slots` isn't reactive and a cached answer could
    // go stale. It governs the arrow and `toggle` only: with `expandable` false and `expanded`
    // true the details still show.
    canExpand(): boolean {
      return this.expandable ?? Boolean(this.$slots.detail)
    },
    toggle(): void {
      if (!this.canExpand() || this.isOpeningDisabled) return
      // Flipped before the event, so the item also opens where the owner doesn't bind `expanded`.
      this.isOpen = !this.isOpen
      $emit(this, 'update:expanded', this.isOpen)
    },
    handleKey(event: KeyboardEvent): void {
      // Not for keys that are typed into a field of the details
      if (!isPressByKey(event)) return
      // Keeps the browser from also doing its own action for the key, such as scrolling on Space.
      event.preventDefault()
      this.toggle()
    },
    renderCaption(caption: string | Caption | undefined, className: string) {
      // A plain string, or no caption at all, gets no tooltip; for that the caption has to be an
      // object.
      if (typeof caption !== 'object') return <div class={className}>{caption}</div>
      const { text = '', format } = caption
      const content =
        format === 'html' ? { innerHTML: sanitizeMarkup(text) } : { textContent: text }
      return withDirectives(<div class={className} {...content} />, [[tooltip, tipOf(caption)]])
    },
    renderIcon() {
      const { icon, $slots, statusIcon: status } = this
      // Only null, not the default false, leaves the place to the deprecated property.
      const statusIcon = status === null ? this.statusIconCls : status
      return (
        <div class="icon-wrapper">
          {icon && (
            <Icon
              class="item-icon"
              name={icon}
              svgIconSet="set06"
              size={[32, 32]}
              disabled={Boolean(this.disabled)}
            />
          )}
          {$slots['icon-status']?.() ??
            (statusIcon && <Icon class="item-status-icon" name={statusIcon} svgIconSet="set02" />)}
        </div>
      )
    },
    renderToggle() {
      const { isOpen, isOpeningDisabled } = this
      const press = (event: MouseEvent) => {
        // Keeps the click from handlers further up. A double click is an event of its own and
        // still reaches the root, so on the arrow a closed item goes open, closed and open again.
        event.stopPropagation()
        this.toggle()
      }
      // While opening is forbidden the arrow leaves the tab order but stays visible. Undefined
      // drops `aria-disabled`, whereas false in `aria-expanded` is written out as "false".
      const toggle = {
        class: ['toggle-wrapper', { expanded: isOpen }],
        role: 'button',
        tabindex: isOpeningDisabled ? -1 : 0,
        'aria-expanded': isOpen,
        'aria-disabled': isOpeningDisabled || undefined,
        'aria-labelledby': this.titleId,
        onKeydown: this.handleKey,
        onClick: press,
      }
      return (
        <div {...toggle}>
          {this.$slots['toggle-icon']?.() ?? (
            <Icon
              class="item-toggle-img"
              name={isOpen ? 'expandable-item-up' : 'expandable-item-down'}
              svgIconSet="set33"
              disabled={isOpeningDisabled}
            />
          )}
        </div>
      )
    },
    // The slots `icon`, `title` and `status` replace the built-in parts, while `label` and `block`
    // add to them. The element with `titleId` stays around a title from a slot, so the arrow keeps
    // its name.
    renderSummary() {
      const { $slots } = this
      return (
        <div class="item-summary">
          {$slots.icon?.() ?? this.renderIcon()}
          <div class="main-wrapper">
            <div id={this.titleId} class="title-wrapper">
              {$slots.title?.() ?? this.renderCaption(this.title, 'item-title')}
              {$slots.label?.()}
            </div>
            <div class="item-status-wrapper">
              {$slots.status?.() ?? this.renderCaption(this.statusCaption, 'item-status')}
            </div>
          </div>
          {$slots.block?.()}
          {this.canExpand() && this.renderToggle()}
        </div>
      )
    },
  },
  render() {
    const { isOpen, $slots } = this
    // `disabled` may be an object, which is truthy: `{ allowExpand: true }` sets 'disabled-detail'
    // but not 'disabled-all'.
    const classes = {
      'item-expanded': isOpen,
      'item-collapsed': !isOpen,
      'disabled-detail': this.disabled,
      'disabled-all': this.isOpeningDisabled,
    }
    // A double click counts anywhere: also in the details, and on the arrow after its two clicks.
    const root = { tabindex: -1, onDblclick: this.toggle, onKeydown: this.handleKey }
    // Closed details are taken out of the DOM, not hidden, so the state of components inside them
    // is lost on closing. The empty array lets the transition play the leaving.
    const detail = () =>
      isOpen && $slots.detail ? [<div class="item-detail">{$slots.detail()}</div>] : []
    return withDirectives(
      <div class={['v-expandable-item item-wrap', classes]} {...root}>
        {this.renderSummary()}
        <SlideUpDownTransition>{{ default: detail }}</SlideUpDownTransition>
      </div>,
      [[orliId]],
    )
  },
})
