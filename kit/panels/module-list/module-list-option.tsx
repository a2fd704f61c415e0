import { defineComponent, type PropType } from 'vue'
import { clickByKey } from '#kit/core/dom/click-by-key.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconOverview } from '#kit/core/icon/icon-registry.ts'
import { inject, type Provided, provide } from '#kit/core/provide.ts'
import { moduleEntry } from './module-entry.tsx'
import type { ModuleList, ModuleOption } from './module-list.tsx'

registerIcon('module-list-option-overview', vIconOverview)

/** A page to choose. It may have others below it, and fold them away. */
export const ModuleListOption = defineComponent({
  name: 'ModuleListOption',
  mixins: [
    moduleEntry({ foldsByDefault: false }),
    provide('module-list-option'),
    inject<'module-list', Provided<InstanceType<typeof ModuleList>>>('module-list'),
  ],
  props: {
    modelValue: { type: String, required: true },
    /** Refuses to be chosen by answering with false. */
    beforeSelect: { type: Function as PropType<() => unknown>, default: () => {} },
    size: {
      type: String as PropType<'normal' | 'small'>,
      default: 'normal',
      validator: (size: unknown) => size === 'normal' || size === 'small',
    },
    hasIcon: { type: Boolean, default: true },
    icon: { type: Object, default: () => ({}) },
    disabled: Boolean,
    /** By default only an option that doesn't fold can be chosen. */
    selectable: { type: Boolean, default: undefined },
  },
  emits: eventNames('collapsed', 'selected'),
  data: () => ({ subModules: [] as ModuleOption[] }),
  computed: {
    isSelectable(): boolean {
      return this.selectable ?? !this.canCollapse
    },
    chosen(): string | null | undefined {
      return this['module-list']?.instance.modelValue
    },
    activated(): boolean {
      return this.isSelectable && this.chosen === this.modelValue
    },
    /**
     * The chosen option is the tab stop, unless the list itself is one. An option that only folds always
     * is one, since the arrow keys of the list pass over it.
     */
    isTabStop(): boolean {
      const hasListStop = this['module-list']?.instance.$attrs.tabindex !== undefined
      return this.isSelectable ? this.activated && !hasListStop : this.canCollapse
    },
    subModuleActivated(): boolean {
      return this.subModules.some(
        ({ modelValue, subModuleActivated }) => modelValue === this.chosen || subModuleActivated,
      )
    },
  },
  mounted() {
    this['module-list']?.register(this)
    this['module-list-option']?.register(this)
  },
  beforeUnmount() {
    this['module-list']?.unregister(this)
    this['module-list-option']?.unregister(this)
  },
  methods: {
    register(option: ModuleOption): void {
      this.subModules.push(option)
    },
    unregister(option: ModuleOption): void {
      this.subModules = this.subModules.filter(other => other !== option)
    },
    /** As `register`, but gives a function that takes the option out again. */
    appendSubModule(option: ModuleOption): () => void {
      this.register(option)
      return () => this.unregister(option)
    },
    /**
     * Folds the option or unfolds it, and chooses it, each where it can be done. False where it is
     * disabled or its own `beforeSelect` refuses; the list may still refuse after that.
     */
    async choose(extra?: unknown): Promise<boolean> {
      if (this.canCollapse) {
        this.innerCollapsed = !this.innerCollapsed
        $emit(this, 'collapsed', this.innerCollapsed)
      }
      if (!this.isSelectable) return true
      if (this.disabled) return false
      if (!this.activated && (await this.beforeSelect()) === false) return false
      $emit(this, 'selected', this.modelValue, this, extra)
      await this['module-list']?.instance.select(this.modelValue, extra)
      return true
    },
  },
  render() {
    const { $slots, size, level, canCollapse, activated, disabled } = this
    const row = {
      class: [
        'module-item-option',
        `module-item-option-${size}`,
        {
          'non-selectable': !this.isSelectable,
          activated,
          disabled,
          collapsible: canCollapse,
          'has-indent': level > 0,
          'sub-module-activated': this.innerCollapsed && this.subModuleActivated,
          'has-action': canCollapse || $slots.action,
        },
      ],
      role: 'menuitem',
      tabindex: this.isTabStop ? 0 : -1,
      'aria-current': activated || undefined,
      'aria-disabled': disabled || undefined,
      'aria-expanded': canCollapse ? !this.innerCollapsed : undefined,
      onClick: () => void this.choose(),
      onKeydown: clickByKey,
    }
    const icon = { name: 'module-list-option-overview', svgIconSet: 'set05', ...this.icon }
    const wrapper = 'module-item-wrapper module-item-option-wrapper'
    return (
      <div class={[wrapper, { 'is-sub-module': this.isSubModule }]} style={{ '--indent': level }}>
        <div {...row}>
          {this.hasIcon && (
            <Icon class="module-item-icon" type={this.iconType} {...icon}>
              {{ default: () => $slots['icon-inner']?.() }}
            </Icon>
          )}
          {this.renderCaption('module-item-text')}
          {(canCollapse || $slots.action) && (
            <div class="action-wrapper">
              {$slots.action?.()}
              {canCollapse && this.renderArrow()}
            </div>
          )}
        </div>
        {$slots.default && this.renderContent('sub-module-options')}
      </div>
    )
  },
})
