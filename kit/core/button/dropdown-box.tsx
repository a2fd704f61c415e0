import { defineComponent, type PropType, type VNode, withDirectives } from 'vue'
import { deepMerge } from '#kit/core/deep-merge.ts'
import type { AlignResult, Point } from '../align/align-manager.ts'
import type { Alignment, AlignmentRecord } from '../align/use-align.ts'
import { useConfigConsumer } from '../config/config-consumer.ts'
import { remind } from '../console.ts'
import { clickoutside } from '../directives/clickoutside.ts'
import { closeByEscape } from '../dom/close-by-escape.ts'
import type { ComponentInstance } from '../events/component-instance.ts'
import { eventNames } from '../events/event-names.ts'
import { $emit } from '../events/registry.ts'
import { isMadeFrom } from '../field/is-made-from.ts'
import { hasPopupContainer } from '../popup/popup-container.ts'
import { Portal } from '../popup/portal.tsx'
import { definePropType } from '../props.ts'
import { provide } from '../provide.ts'
import { hasSlot } from '../slots.ts'
import { triggerActionKey } from './trigger-action.ts'

/** A menu in the dropdown. It is told where the dropdown was placed, and fits itself into the room. */
type DropdownItem = ComponentInstance & { tryConstrain?(result: AlignResult): unknown }

type InsideElements = Element | readonly Element[] | null | undefined

/** The box that a button opens, with what the owner puts into the slot "dropdown": mostly a menu. */
export const dropdownBox = defineComponent({
  mixins: [
    hasPopupContainer,
    // Not under the name "Popup": by that, `hasPopupContainer` reads a group of its own.
    useConfigConsumer('popup', 'Tip'),
    provide(triggerActionKey, ['closeDropdown', { expose: 'focusTrigger', internal: 'focus' }]),
  ],
  props: {
    disabled: Boolean,
    alignment: {
      type: [Object, String] as PropType<Alignment>,
      default: () => ({ pos: 'tl->bl', offset: [0, 1], opts: { constrainHeight: false } }),
    },
    /** Deprecated, like the next two: `alignment` says all three. */
    menuAlign: String,
    menuConstrainHeight: { type: Boolean, default: undefined },
    dropdownOffset: definePropType<Point>(Array),
    /** Elements that count as inside the dropdown box. */
    getExtraElements: Function as PropType<() => InsideElements>,
  },
  emits: eventNames('dropdown-show', 'dropdown-open', 'dropdown-close'),
  data: () => ({
    hasDropdownSlot: false,
    dropdownShown: false,
    dropdownItem: undefined as DropdownItem | undefined,
  }),
  computed: {
    innerAlignment(): AlignmentRecord {
      const { menuAlign, dropdownOffset, menuConstrainHeight } = this
      const isDeprecated = [menuAlign, dropdownOffset, menuConstrainHeight].some(
        value => value !== undefined,
      )
      if (isDeprecated) {
        remind(
          "The prop 'menuAlign', 'dropdownOffset', 'menuConstrainHeight' is deprecated, please use 'alignment' instead.",
          this,
        )
      }
      // The configuration group "popup" goes before "hasPopupContainer".
      const fallback: Alignment = this.getPopupConfigValue('alignment')
      const configured: Alignment = this.getTipConfigValue('alignment', fallback)
      const base = typeof configured === 'string' ? { pos: configured } : configured
      return deepMerge<AlignmentRecord>(base, {
        pos: menuAlign,
        offset: dropdownOffset,
        opts:
          menuConstrainHeight === undefined ? undefined : { constrainHeight: menuConstrainHeight },
      })
    },
  },
  watch: {
    disabled: 'closeDropdown',
    dropdownShown: {
      immediate: true,
      handler(shown: boolean) {
        $emit(this, 'dropdown-show', shown)
        $emit(this, shown ? 'dropdown-open' : 'dropdown-close', shown)
      },
    },
  },
  mounted() {
    this.findDropdownSlot()
  },
  updated() {
    this.findDropdownSlot()
  },
  beforeUnmount() {
    this.clearDropdownItem()
  },
  methods: {
    focus(): void {
      this.$el.focus()
    },
    closeDropdown(): void {
      this.dropdownShown = false
    },
    /** An owner may give a dropdown to a button that it shows, and take it back. */
    findDropdownSlot(): void {
      this.hasDropdownSlot = hasSlot(this, 'dropdown')
      if (!this.hasDropdownSlot) this.closeDropdown()
    },
    innerGetExtraElements(): Element[] {
      const extra = this.getExtraElements?.() ?? []
      return [this.$el, ...(extra instanceof Element ? [extra] : extra)]
    },
    /** For menus, and components of apps that say by `isMenu` that they are one; others aren't kept. */
    register(component: DropdownItem, callBack?: (button: ComponentInstance) => void): void {
      const isMenu = Reflect.get(component, 'isMenu')
      const { type } = component.$
      if (
        isMadeFrom(type, 'Menu') ||
        isMadeFrom(type, 'ButtonDropdown') ||
        (typeof isMenu === 'function' && isMenu.call(component) === true)
      ) {
        this.setDropdownItem(component)
        callBack?.(this)
      }
    },
    unregister(component: DropdownItem): void {
      if (this.dropdownItem?.$ === component.$) this.clearDropdownItem()
    },
    setDropdownItem(component: DropdownItem): void {
      this.dropdownItem = component
    },
    clearDropdownItem(): void {
      this.dropdownItem = undefined
    },
    onClickoutside(): void {
      this.closeDropdown()
    },
    onDropdownAligned(result: AlignResult): void {
      this.dropdownItem?.tryConstrain?.(result)
    },
    renderDropdown(): VNode {
      const box = () => {
        const slotProps = { closeDropdown: this.closeDropdown, focusTrigger: this.focus }
        return withDirectives(
          // biome-ignore lint/a11y/noStaticElementInteractions: only passes on a key of what is in it
          <div
            class="v-btn-dropdown"
            onKeydown={(event: KeyboardEvent) => {
              if (closeByEscape(event, this.closeDropdown)) this.focus()
            }}
          >
            {this.$slots.dropdown?.(slotProps)}
          </div>,
          [[clickoutside, this.onClickoutside, this.innerGetExtraElements, { children: true }]],
        )
      }
      return (
        <Portal
          mountTo={this.getContainerEl()}
          anchor={this.$el}
          alignment={this.innerAlignment}
          acquireZIndex
          onAligned={this.onDropdownAligned}
        >
          {{ default: box }}
        </Portal>
      )
    },
  },
})
