import {
  type Component,
  type CSSProperties,
  defineComponent,
  type ExtractPropTypes,
  h,
  nextTick,
  type PropType,
  TransitionGroup,
} from 'vue'
import type { Size } from '#common/size.ts'
import type { AlignmentRecord } from '#kit/core/align/use-align.ts'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { type NotificationProps, NotificationV2 } from './notification-card.tsx'
import { layOutAsList, layOutAsStack, type NotifyPlace } from './notify-layout.ts'
import './notifications.css'

export const NotifyDefaultAlignment = { pos: 'tr', offset: [-24, 24] } as const

export interface NotifyEntry extends NotificationProps {
  readonly id: string
  /** Draws the card in place of the usual one. */
  readonly component?: Component
}

export const notifyContainerProps = {
  /** With more cards than these, all but the newest lie behind it; false always lists them. */
  stackSize: { type: [Number, Boolean] as PropType<number | boolean>, default: 3 },
  /** The corner, and the distance from it */
  alignment: {
    type: [String, Object] as PropType<string | AlignmentRecord>,
    default: () => NotifyDefaultAlignment,
  },
  /** px between the cards of a list, and what shows of the cards of a stack */
  gap: { type: Number, default: 6 },
  stackGap: { type: Number, default: 8 },
}

export type NotifyContainerProps = Partial<ExtractPropTypes<typeof notifyContainerProps>>

/** The notices at one corner of the page, the newest first */
export const NotifyContainer = defineComponent({
  name: 'NotifyContainer',
  props: notifyContainerProps,
  data: () => ({
    notifications: [] as readonly NotifyEntry[],
    places: new Map<string, NotifyPlace>(),
    position: [0, 0] as readonly [x: number, y: number],
    hovering: false,
    animate: false,
  }),
  computed: {
    innerAlignment(): AlignmentRecord {
      return typeof this.alignment === 'string' ? { pos: this.alignment } : this.alignment
    },
    corner(): string {
      return this.innerAlignment.pos ?? 'tr'
    },
    isStacked(): boolean {
      const { stackSize } = this
      return typeof stackSize === 'number' && this.notifications.length > stackSize
    },
  },
  methods: {
    async add(entry: NotifyEntry): Promise<void> {
      this.notifications = [entry, ...this.notifications]
      await nextTick()
      this.doLayout()
    },
    async remove(id: string): Promise<void> {
      if (!this.notifications.some(entry => entry.id === id)) return
      this.notifications = this.notifications.filter(entry => entry.id !== id)
      // The pointer doesn't always leave a card that is taken from under it, and the next ones would stay.
      if (this.notifications.length === 0) this.hovering = false
      await nextTick()
      this.doLayout()
    },
    async align(animate = false): Promise<void> {
      const root: HTMLElement = this.$el
      const { offset = [0, 0], opts = true } = this.innerAlignment
      const parent = root.parentElement
      const aligned =
        parent &&
        getAppProperties(this).$alignManager?.getAlignToXYv2(
          root,
          parent,
          `${this.corner}->${this.corner}`,
          { offset, constrain: opts, containerEl: parent },
        )
      if (aligned) this.position = [aligned.x, aligned.y]
      await nextTick()
      this.doLayout(animate)
    },
    doLayout(animate = true): void {
      this.animate = animate
      if (this.isStacked && !this.hovering) this.doStackLayout()
      else this.doNormalLayout()
      void nextTick().then(() => {
        this.animate = true
      })
    },
    doNormalLayout(): void {
      this.place(layOutAsList(this.measure(), this.corner, this.gap))
    },
    doStackLayout(): void {
      const most = typeof this.stackSize === 'number' ? this.stackSize : undefined
      this.place(layOutAsStack(this.measure(), this.corner, this.stackGap, most))
    },
    /** Sizes before any scaling, in the order of the cards */
    measure(): readonly Size[] {
      const root: HTMLElement = this.$el
      return this.notifications.map(({ id }) => {
        const card = root.querySelector<HTMLElement>(`:scope > [data-id="${CSS.escape(id)}"]`)
        return { width: card?.offsetWidth ?? 0, height: card?.offsetHeight ?? 0 }
      })
    },
    place(places: readonly NotifyPlace[]): void {
      this.places = new Map(
        this.notifications.flatMap(({ id }, index) => {
          const place = places[index]
          return place ? [[id, place]] : []
        }),
      )
    },
    setHovering(hovering: boolean): void {
      this.hovering = hovering
      this.doLayout()
    },
    styleOf(place: NotifyPlace | undefined): CSSProperties {
      if (!place) return {}
      const { x, y, scaleX, scaleY } = place
      return { transform: `translate(${x}px, ${y}px) scale(${scaleX}, ${scaleY})` }
    },
    renderCard({ component = NotificationV2, ...entry }: NotifyEntry, index: number) {
      const place = this.places.get(entry.id)
      return h(component, {
        ...entry,
        key: entry.id,
        'data-id': entry.id,
        // No card closes under the pointer. Afterwards each has its whole time again.
        duration: this.hovering ? false : entry.duration,
        // The newest lies on top. By their own levels it would lie below others that were added with it.
        style: { ...this.styleOf(place), zIndex: this.notifications.length - index },
        class: {
          'v-notification-v2--blur': place?.isBehind,
          'v-notification-v2--no-visible': place && !place.isVisible,
        },
      })
    },
  },
  render() {
    const [x, y] = this.position
    const group = {
      tag: 'div',
      name: 'notify-list',
      class: [
        'v-notify-container',
        `v-notify-container--${this.corner}`,
        { 'v-notify-container--no-animate': !this.animate },
      ],
      style: { left: `${x}px`, top: `${y}px`, '--normal-gap': `${this.gap}px` },
      onMouseenter: () => this.setHovering(true),
      onMouseleave: () => this.setHovering(false),
    }
    return (
      <TransitionGroup {...group}>
        {{ default: () => this.notifications.map(this.renderCard) }}
      </TransitionGroup>
    )
  },
})
