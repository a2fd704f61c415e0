/*
 * Renders an icon as an `<i>` element, with an SVG drawing inside it or painted by the style
 * sheet. The type, from the icon's settings or the app's manager, decides between the two. For a
 * drawing, `render` asks `getInnerDrawing`; for a painted icon it puts the result of `pictureOf`
 * into the style as custom properties. Both take the drawing from `findDrawing`. Settings are read
 * through `getIconConfigValue`, not from the props directly, so that an app's configuration can
 * take part.
 */
import { type Component, defineComponent, h, type PropType, withDirectives } from 'vue'
import { getAppProperties } from '../app-properties.ts'
import { useConfigConsumer } from '../config/config-consumer.ts'
import { remind } from '../console.ts'
import { orliId } from '../directives/orli-id.ts'
import { findIcon, ICON_TYPE, type IconType, iconTypeFor, isIconType } from './icon-manager.ts'
import { pictureOf } from './icon-picture.ts'
import '../theme.css'
import './icon-sets.css'
import './icon.css'

const SIZES = ['normal', 'thin-rect'] as const

/** A named size, or width and height in px */
export type IconSize = (typeof SIZES)[number] | readonly [width: number, height: number]

/**
 * For an array only the length is checked, not that its entries are numbers.
 */
function isIconSize(size: unknown): size is IconSize {
  return Array.isArray(size) ? size.length === 2 : SIZES.some(name => name === size)
}

const iconProps = {
  /** The drawing; by default that registered under `name`. A text is markup of the app's own: it isn't checked. */
  svgIcon: { type: [Object, Function, String] as PropType<Component | string>, default: undefined },
  name: { type: String, default: undefined },
  size: { type: [String, Array] as PropType<IconSize>, default: 'normal', validator: isIconSize },
  type: {
    type: String as PropType<IconType>,
    default: ICON_TYPE.FOLLOW_MANAGER,
    validator: isIconType,
  },
  /** The colours of an SVG icon, by the name of their set */
  svgIconSet: { type: [String, Boolean] as PropType<string | false>, default: false },
  /** The style sheet paints this icon, although it counts as an SVG icon. */
  sprite: Boolean,
  disabled: Boolean,
  ariaHidden: { type: Boolean, default: true },
  ariaLabel: { type: String, default: undefined },
}

export const Icon = defineComponent({
  name: 'Icon',
  mixins: [useConfigConsumer('icon')],
  props: iconProps,
  computed: {
    /** Read by the configuration mixin: an app can make settings for a single icon, by its name. */
    innerConfigConsumerIcon(): string | undefined {
      // A name set for the configuration goes before the icon's own name.
      return this.configConsumerIcon ?? this.name
    },
    innerType(): IconType | undefined {
      // Undefined when the type is left to the app and the app has no manager. The icon is then
      // neither drawn nor painted, and only its slot shows.
      return iconTypeFor(this, this.getIconConfigValue('type'))
    },
    innerSize(): IconSize {
      return this.getIconConfigValue('size')
    },
    isSvg(): boolean {
      return this.innerType === ICON_TYPE.SVG
    },
    /** The style sheet paints it. */
    isPainted(): boolean {
      // An SVG icon with `sprite` is painted too, yet keeps the class `is-svg` and not `is-bkg`.
      return this.innerType === ICON_TYPE.BKG || (this.isSvg && this.getIconConfigValue('sprite'))
    },
    classes(): unknown[] {
      // Sets of colours count for SVG icons only and named sizes for the others only. Vue leaves
      // out the false entries: `square` with `set01` gives "v-icon square icon-set01 is-svg".
      const iconSet: string | false = this.getIconConfigValue('svgIconSet')
      const { isSvg, innerSize } = this
      return [
        'v-icon',
        this.name,
        isSvg && iconSet && `icon-${iconSet}`,
        !isSvg && typeof innerSize === 'string' && `v-icon-size-${innerSize}`,
        {
          disabled: this.getIconConfigValue('disabled'),
          'is-svg': isSvg,
          'is-bkg': this.innerType === ICON_TYPE.BKG,
        },
      ]
    },
  },
  created() {
    if (getAppProperties(this).$iconManager) return
    remind(
      'please import and use IconManagerPlugin when you are in tree-shaking mode or svg icon will unavailable.',
      this,
    )
  },
  methods: {
    focus() {
      this.$el.focus()
    },
    findDrawing(): Component | string | undefined {
      // The icon's own drawing goes before the table, and `??` lets even an empty text count as
      // given.
      return this.getIconConfigValue('svgIcon') ?? findIcon(this.name)
    },
    /** The drawing that stands in the element itself */
    getInnerDrawing(): Component | string | undefined {
      // Returns before the lookup, so a painted icon without a drawing raises no reminder.
      if (this.isPainted || !this.isSvg) return undefined
      const drawing = this.findDrawing()
      if (!drawing) remind(`${this.name} icon is not registered into icon manager.`, this)
      return drawing
    },
  },
  render() {
    const drawing = this.getInnerDrawing()
    const size = typeof this.innerSize === 'string' ? undefined : this.innerSize
    // A named size is passed as undefined, and the picture then has the drawing's own size.
    // Without a drawing the result is undefined, which adds nothing to the style.
    const picture = this.isPainted && pictureOf(this.findDrawing(), size)
    // A label makes the icon visible to assistive technology, whatever `ariaHidden` says. An empty
    // label counts as none.
    const element = {
      class: this.classes,
      style: { ...(size && { width: `${size[0]}px`, height: `${size[1]}px` }), ...picture },
      'aria-hidden': this.ariaLabel ? false : this.ariaHidden,
      'aria-label': this.ariaLabel,
    }
    // Markup fills the element through `innerHTML`, so there is no room for the slot. A size in
    // pixels reaches the element but not the markup.
    if (typeof drawing === 'string') {
      remind(
        'please use svg icon component instead of html svg, html svg will deprecated in the future.',
        this,
      )
      return withDirectives(<i {...element} innerHTML={drawing} />, [[orliId]])
    }
    return withDirectives(
      <i {...element}>
        {drawing && h(drawing, size && { width: size[0], height: size[1] })}
        {this.$slots.default?.()}
      </i>,
      [[orliId]],
    )
  },
})
