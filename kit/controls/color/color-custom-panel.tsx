/*
 * Keeps a colour as hue, saturation and value, with its opacity beside it, and derives everything
 * that is drawn from these two. Drags on the surfaces, numbers typed for a channel and a typed hex
 * text all write to them, and the computed values carry the change back to every field and
 * pointer. The owner hears nothing of this until the person confirms, which sends the hex text and
 * the opacity.
 */
import { type CSSProperties, defineComponent, type PropType, type VNode } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import { partId } from '#kit/core/directives/orli-id.ts'
import { canDrag, followDrag } from '#kit/core/dom/pointer-drag.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { isNumberLike } from '#kit/core/lengths.ts'
import { Panel } from '../panel/panel.tsx'
import { Input } from '../text-field/text-field.tsx'
import { type Hsv, type Rgb, readColor, toHex, toHsv, toPaint, toRgb } from './color-values.ts'
import './color-custom-panel.css'

/** What can be dragged: the square of saturation and value, and the bars beside it */
type Surface = 'area' | 'hue' | 'alpha'
type Channel = keyof Rgb | 'a'

/** Lets the person compose a colour. */
export const ColorCustomPanel = defineComponent({
  name: 'ColorCustomPanel',
  props: {
    initial: { type: String, default: '#FFFFFF' },
    /** Opacity from 0 to 1. It counts whenever `initial` is set, and not by itself. */
    initAlpha: { type: [Number, String], default: 1 },
    hasAlpha: Boolean,
    colorWrapperStyle: Object as PropType<Readonly<Record<string, string>>>,
  },
  emits: eventNames('colorselected', 'colorselectcanceled'),
  // Hue runs from 0 to 360, saturation and value from 0 to 100, `alpha` from 0 to 1.
  data: () => ({
    hsv: { hue: 0, saturation: 0, value: 0 } as Hsv,
    alpha: 1,
    /** What the person is typing into the field for the colour's digits. It may be no colour yet. */
    typedHex: undefined as string | undefined,
  }),
  computed: {
    rgb(): Rgb {
      return toRgb(this.hsv)
    },
    hex(): string {
      return toHex(this.rgb)
    },
    // The hue at full strength, as the ground of the square: its pointer shows how far the colour
    // is from it.
    pureHue(): string {
      return toHex(toRgb({ hue: this.hsv.hue, saturation: 100, value: 100 }))
    },
  },
  watch: {
    /** Another colour replaces the text that is being typed. */
    hex() {
      // Runs only when the hex text differs from before. A change that ends in the same text
      // leaves the typing alone.
      this.typedHex = undefined
    },
    initial: {
      immediate: true,
      handler(initial: string) {
        // The opacity is taken even if `initial` turns out to be no colour, in which case the old
        // hue, saturation and value stay.
        this.alpha = Number(this.initAlpha)
        this.takeColor(initial)
      },
    },
  },
  methods: {
    /** False for a text that is no colour. */
    takeColor(text: string): boolean {
      const color = readColor(text)
      // Only the colour is replaced: `alpha` keeps its value whatever the text says.
      if (color) this.hsv = toHsv(color.toRgb())
      return Boolean(color)
    },
    confirm(): void {
      // The opacity goes along without `hasAlpha`, too; it is then what `initAlpha` gave.
      $emit(this, 'colorselected', this.hex, this.alpha)
    },
    cancel(): void {
      $emit(this, 'colorselectcanceled')
    },

    // Turns a press and the moves after it into fractions of the surface, from 0 at its left and
    // top to 1 at its right and bottom.
    drag(surface: Surface, press: MouseEvent | TouchEvent): void {
      if (!canDrag(press)) return
      // The surface that listens, not the pointer or cover inside it that may have been hit. It
      // has to be read now, as an event has no current target once it has been handled.
      const element = press.currentTarget as HTMLElement
      const { left, top, width, height } = element.getBoundingClientRect()
      const { clientX, clientY } = 'touches' in press ? press.touches[0]! : press
      followDrag(press, {
        // The distances are added to the point of the press. On a square 200 wide that starts at
        // 100, a press at 150 and a move by 30 give (150 + 30 - 100) / 200 = 0.4, a saturation of
        // 40. Beyond the edges the fraction stays at 0 or 1.
        onMove: (dx, dy) => {
          const x = clampValue((clientX + dx - left) / width, 0, 1)
          const y = clampValue((clientY + dy - top) / height, 0, 1)
          if (surface === 'alpha') this.alpha = 1 - y
          else if (surface === 'hue') this.hsv = { ...this.hsv, hue: 360 * y }
          else this.hsv = { ...this.hsv, saturation: 100 * x, value: 100 * (1 - y) }
        },
        // Each move has stored its colour already, so nothing is left to do.
        onEnd() {},
      })
    },
    // A text that isn't a number changes nothing. Others are brought into range: 300 for red
    // becomes 255, and 50 for the opacity, which is typed in percent, becomes 0.5.
    typeChannel(channel: Channel, text: unknown): void {
      if (!isNumberLike(text)) return
      if (channel === 'a') this.alpha = clampValue(Number(text), 0, 100) / 100
      else this.hsv = toHsv({ ...this.rgb, [channel]: clampValue(Number(text), 0, 255) })
    },
    /** A text that is no colour stays, for the person to mend. */
    commitHex(): void {
      // Clears the text itself, as the watcher of `hex` doesn't run if the typed colour is the one
      // already shown, perhaps in another spelling.
      if (this.typedHex !== undefined && this.takeColor(this.typedHex)) this.typedHex = undefined
    },

    renderSurface(
      surface: Surface,
      classes: string,
      style: CSSProperties,
      content: VNode[],
    ): VNode {
      const press = (event: MouseEvent | TouchEvent) => this.drag(surface, event)
      const attributes = { class: classes, style, onMousedown: press, onTouchstart: press }
      return (
        <div key={surface} {...attributes}>
          {content}
        </div>
      )
    },
    // Takes fractions and writes percentages: 0.25 becomes 25%. The bars give no `left`, since
    // their pointers move only up and down.
    renderPointer(top: number, color: string, left?: number): VNode {
      const place = {
        top: `${top * 100}%`,
        left: left === undefined ? undefined : `${left * 100}%`,
      }
      return <div class="pointer" style={{ ...place, background: color }} />
    },
    renderChannel(channel: Channel): VNode {
      // The opacity is shown in percent, which `typeChannel` divides by 100 again.
      const value = channel === 'a' ? Math.round(this.alpha * 100) : this.rgb[channel]
      const update = { 'onUpdate:modelValue': (text: unknown) => this.typeChannel(channel, text) }
      const label = `${channel.toUpperCase()}:`
      return (
        <div class={`${channel}-value field`}>
          <span class="label">{label}</span>
          <Input modelValue={value} inputAttrs={{ 'aria-label': label }} {...update} />
        </div>
      )
    },
    renderBody(): VNode {
      const { hsv, alpha, hex, pureHue, hasAlpha } = this
      const channels: Channel[] = hasAlpha ? ['r', 'g', 'b', 'a'] : ['r', 'g', 'b']
      const hexField = {
        modelValue: this.typedHex ?? hex,
        'onUpdate:modelValue': (text: unknown) => {
          // Only kept here. The colour is read when the field is left, so that half a text doesn't
          // change it.
          this.typedHex = String(text)
        },
        onBlur: this.commitHex,
        inputAttrs: { 'aria-label': 'HEX' },
      }
      // Full colour at the top and none at the bottom, as `drag` counts the opacity: 1 - y.
      const transparent = { background: `linear-gradient(${hex}, transparent)` }
      return (
        <div class="color-wrapper" style={this.colorWrapperStyle}>
          {this.renderSurface('area', 'color-area', { background: pureHue }, [
            <div class="color-bg cover-right" />,
            <div class="color-bg cover-bottom" />,
            this.renderPointer(1 - hsv.value / 100, hex, hsv.saturation / 100),
          ])}
          <div class="color-bar">
            {this.renderSurface('hue', 'hue bar', {}, [this.renderPointer(hsv.hue / 360, pureHue)])}
            {hasAlpha &&
              this.renderSurface('alpha', 'alpha bar', {}, [
                <div class="cover" style={transparent} />,
                this.renderPointer(1 - alpha, toPaint({ color: hex, alpha })),
              ])}
          </div>
          <div class="display-area">
            <div class="minimap">
              <div class="minimap-color" style={{ background: toPaint({ color: hex, alpha }) }} />
            </div>
            {/* Numbers and their letters are written from the left in every language. */}
            <div class="form" dir="ltr">
              {channels.map(this.renderChannel)}
              <div class="real-value field">
                <Input {...hexField} />
              </div>
            </div>
          </div>
        </div>
      )
    },
  },
  render() {
    return (
      <Panel
        class="v-color-custom-panel"
        orliId={partId(this)}
        cancel={this.cancel}
        confirm={this.confirm}
      >
        {{ body: this.renderBody }}
      </Panel>
    )
  },
})
