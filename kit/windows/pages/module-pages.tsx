import { defineComponent, nextTick, type PropType, Transition, vShow, withDirectives } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit, $on } from '#kit/core/events/registry.ts'
import { withWrap } from '#kit/core/render/with-wrap.ts'
import { ModuleList } from '#kit/panels/module-list/module-list.tsx'
import { Layout } from '#kit/services/layout/layout.tsx'
import type { ManagedWindow } from '../manager/managed-window.ts'
import { askLostChange, type GuardedModule } from './leave-guard.ts'
import './module-pages.css'

const WithSlide = withWrap(Transition)

/** What the pages need of the window that shows them */
interface WindowMembers {
  readonly inFitBreakpoint: boolean
  readonly currentTitle?: string
  getMsgBox(): ManagedWindow | undefined
}

const auto = {
  type: [Boolean, String] as PropType<'auto' | boolean>,
  default: 'auto' as const,
}

/**
 * For windows with several pages and a list to choose from. Nobody leaves a page whose changes aren't
 * saved without being asked.
 */
export const modulePages = defineComponent({
  props: {
    /** The page that shows */
    module: String,
    /** "auto" hides the list on small screens until the person opens it. */
    showModules: auto,
    /** "auto": on small screens, where it opens the list */
    showHamburgerIcon: auto,
  },
  emits: eventNames('selected-module', 'module.changed'),
  data() {
    return {
      selectedVal: this.module as string | null | undefined,
      /** The person has opened the list on a small screen. */
      innerShowModules: false,
      currentModule: undefined as GuardedModule | undefined,
    }
  },
  computed: {
    /** This component: the window into which the pages are mixed has these members. */
    asWindow(): WindowMembers {
      return this as unknown as WindowMembers
    },
    showsModules(): boolean {
      if (!this.$slots['module-options']) return false
      if (this.showModules !== 'auto') return this.showModules
      return !this.asWindow.inFitBreakpoint || this.innerShowModules
    },
    hasHamburger(): boolean {
      const isSmall = this.asWindow.inFitBreakpoint
      return this.showHamburgerIcon === 'auto' ? isSmall : this.showHamburgerIcon
    },
  },
  watch: {
    /** A list that is hidden must not take the keyboard with it. */
    showsModules(shows: boolean) {
      const list: HTMLElement | undefined = this.moduleList()?.$el
      if (!shows && list?.contains(document.activeElement)) this.$el.focus()
    },
    module: {
      immediate: true,
      async handler(module?: string) {
        await nextTick()
        await this.selectModule(module)
      },
    },
  },
  created() {
    $on(this, 'module.changed', (module: GuardedModule) => {
      this.currentModule = module
    })
  },
  methods: {
    moduleList(): InstanceType<typeof ModuleList> | undefined {
      return this.$refs.modules as InstanceType<typeof ModuleList> | undefined
    },
    async selectModule(value: string | null | undefined, extra: unknown = {}): Promise<unknown> {
      return this.moduleList()?.selectModule(value, extra)
    },
    focusModules(): void {
      this.moduleList()?.focus()
    },
    async onBeforeSelectModule(): Promise<boolean> {
      const isFree = (await this.currentModule?.canLeave?.()) !== false
      return isFree || this.showConfirmLostChangedDialog()
    },
    showConfirmLostChangedDialog(): Promise<boolean> {
      return askLostChange(this.asWindow.getMsgBox(), this.currentModule)
    },
    /** Whether the window may close; its page may ask in its own way. */
    async onPageListAppWindowBeforeClose(): Promise<unknown> {
      if ((await this.currentModule?.canLeave?.()) !== false) return true
      const ask = this.currentModule?.customLeaveLostChangeDialog
      return ask ? ask() : this.showConfirmLostChangedDialog()
    },
    onModuleListValueChanged(value: string | null, extra?: unknown): void {
      this.selectedVal = value
      $emit(this, 'selected-module', value, extra)
      this.innerShowModules = false
    },
    onClickHamburgerIcon(): void {
      this.innerShowModules = !this.innerShowModules
    },
    onClickModuleListMask(): void {
      this.innerShowModules = false
    },

    /** The list with what covers the page behind it on small screens */
    renderModules(layoutType = 'panel') {
      const { $slots, showsModules } = this
      const isSmall = this.asWindow.inFitBreakpoint
      const list = () => [
        $slots['module-list-toolbar-wrapper']?.(),
        <ModuleList
          ref="modules"
          {...{ tabindex: 0 }}
          modelValue={this.selectedVal}
          beforeSelect={this.onBeforeSelectModule}
          aria-label={this.asWindow.currentTitle}
          onSelected={this.onModuleListValueChanged}
        >
          {{ default: () => $slots['module-options']?.() }}
        </ModuleList>,
      ]
      const panel = withDirectives(
        <Layout type={`module-list.${layoutType}`} class="module-list-layout">
          {{ default: list }}
        </Layout>,
        [[vShow, showsModules]],
      )
      const mask = { class: 'module-list-mask', onClick: this.onClickModuleListMask }
      return [
        <WithSlide wrap={isSmall} {...{ name: 'slide' }}>
          {{ default: () => [panel] }}
        </WithSlide>,
        <Transition name="fade">
          {{ default: () => (isSmall && showsModules ? <div {...mask} /> : undefined) }}
        </Transition>,
      ]
    },
  },
})
