import { defineComponent, type PropType } from 'vue'
import { isVisible } from '#kit/core/dom/elements.ts'
import { isDownArrow, isUpArrow } from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { provide } from '#kit/core/provide.ts'
import { withWrap } from '#kit/core/render/with-wrap.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import '#kit/core/theme.css'
import './module-list.css'

export type ModuleValue = string | null | undefined

/** What the list needs of its options */
export interface ModuleOption {
  readonly modelValue: string
  readonly $el: HTMLElement
  /** It is the chosen page. */
  readonly activated: boolean
  /** The chosen page is below this one. */
  readonly subModuleActivated: boolean
  choose(extra?: unknown): Promise<boolean>
}

const WithScrollbar = withWrap(Scrollbar)

/** The pages of a window to choose from. The options in its slot report themselves. */
export const ModuleList = defineComponent({
  name: 'ModuleList',
  mixins: [provide('module-list')],
  props: {
    modelValue: String as PropType<ModuleValue>,
    /** Refuses another choice by answering with false. */
    beforeSelect: {
      type: Function as PropType<(value: string, old: ModuleValue) => unknown>,
      default: () => {},
    },
    scrollbar: { type: [Boolean, Object] as PropType<boolean | object>, default: true },
  },
  emits: eventNames('update:model-value', 'selected'),
  data: () => ({
    options: [] as ModuleOption[],
    /** Calls of `select` so far, and the last of them that went through */
    selections: 0,
    lastSelection: 0,
  }),
  methods: {
    /** The callback, here and in `unregister`, gets this list. */
    register(option: ModuleOption, callback?: (list: unknown) => void): void {
      this.options.push(option)
      callback?.(this)
    },
    unregister(option: ModuleOption, callback?: (list: unknown) => void): void {
      this.options = this.options.filter(other => other !== option)
      callback?.(this)
    },
    focus(): void {
      this.$el.focus()
    },
    tell(value: string | null, extra?: unknown): void {
      $emit(this, 'update:model-value', value, extra)
      $emit(this, 'selected', value, extra)
    },
    /** Called by an option whose own `beforeSelect` hasn't refused */
    async select(value: string, extra?: unknown): Promise<void> {
      this.selections += 1
      const selection = this.selections
      const isNew = value !== this.modelValue
      if (isNew && (await this.beforeSelect(value, this.modelValue)) === false) return
      // A late answer doesn't take back what was chosen after the question.
      if (selection < this.lastSelection) return
      this.lastSelection = selection
      this.tell(value, extra)
    },
    /**
     * False where the option refuses, undefined where no option has this value. Null takes the choice
     * away, and asks nobody.
     */
    async selectModule(value: ModuleValue, extra?: unknown): Promise<boolean | undefined> {
      const option = this.options.find(({ modelValue }) => modelValue === value)
      if (option) return option.choose(extra)
      if (value === null) this.tell(null, extra)
      return undefined
    },
    /**
     * The arrows choose the nearest page above or below the chosen one, and pass over pages that are
     * disabled or folded away. The chosen one itself may be either.
     */
    handleKeydown(event: KeyboardEvent): void {
      if (!isUpArrow(event) && !isDownArrow(event)) return
      event.preventDefault()
      const root: HTMLElement = this.$el
      const selectable = '.module-item-option:not(.non-selectable)'
      const rows = [...root.querySelectorAll<HTMLElement>(selectable)]
      const current = rows.findIndex(row => row.matches('.activated'))
      const before = rows.slice(0, Math.max(current, 0)).reverse()
      const onTheWay = isUpArrow(event) ? before : rows.slice(current + 1)
      const row = onTheWay.find(other => !other.matches('.disabled') && isVisible(other))
      row?.focus()
      row?.click()
    },
  },
  render() {
    const scrollbar = typeof this.scrollbar === 'object' ? this.scrollbar : {}
    const root = {
      class: 'v-module-list',
      role: 'menu',
      // The chosen page is a tab stop. Without one, the arrows choose the first from here.
      tabindex: this.options.some(({ activated }) => activated) ? undefined : 0,
      onKeydown: this.handleKeydown,
    }
    return (
      <div {...root}>
        <WithScrollbar wrap={this.scrollbar} {...scrollbar}>
          {{ default: () => this.$slots.default?.() }}
        </WithScrollbar>
      </div>
    )
  },
})
