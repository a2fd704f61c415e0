/*
 * Wraps a `ModalWindow` instead of extending it: `render` turns the theme into window props and
 * classes, and fills the window's slots with a mask element and the body. The body is put together
 * from an icon, the name block and the shared legal footer. It holds no state, so what shows
 * follows from the props alone.
 */
import { defineComponent, type PropType } from 'vue'
import { partId } from '#kit/core/directives/orli-id.ts'
import { definePropType } from '#kit/core/props.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { iconBlock } from '../icon-block.tsx'
import { ModalWindow } from '../modal/modal-window.tsx'
import { copyrightLine, legalLinkProps, legalLinks } from './about-links.tsx'
import './about.css'

interface AboutTheme {
  readonly dark?: boolean
  readonly customBgColor?: string
}

/** Presents an application. */
export const AboutWindow = defineComponent({
  name: 'AboutWindow',
  mixins: [stringKey],
  props: {
    ...legalLinkProps,
    name: { type: String, default: '' },
    /** A title in place of the name, and a label beside it */
    customName: definePropType<readonly [title: string, label: string]>(Array),
    desc: { type: String, default: '' },
    icon: { type: String, default: '' },
    copyrightYear: { type: String, default: '' },
    isBeta: Boolean,
    /** The description stands first. */
    swapNameAndDesc: Boolean,
    theme: { type: Object as PropType<AboutTheme>, default: () => ({}) },
  },
  methods: {
    // `customName` replaces `name` altogether: ['Suite', 'Pro'] shows "Suite" with the label
    // "Pro", while without it the empty label is left out. Swapping only adds the class `swap`;
    // the elements keep their order in the document, so the visible order is up to the style
    // sheet.
    renderName() {
      const [title, label] = this.customName ?? [this.name, '']
      return (
        <div class={['name-wrapper', { swap: this.swapNameAndDesc }]}>
          <div class="content-row name">
            {title}
            {label && <span class="label">{label}</span>}
            {this.isBeta && <span class="beta-tag">Beta</span>}
          </div>
          {this.desc && <div class="content-row desc">{this.desc}</div>}
        </div>
      )
    },
    renderBody() {
      return (
        <div class="v-about-window-body-wrapper">
          <div class="content-top">
            {iconBlock(this.icon, 'content-row icon')}
            {this.renderName()}
          </div>
          <hr />
          <div class="content-bottom">
            <div class="content-row links">{legalLinks(this._i18n, this)}</div>
            {copyrightLine(this._i18n, this.copyrightYear)}
          </div>
        </div>
      )
    },
  },
  render() {
    // A theme without `dark` counts as light, and one of the two theme classes is set either way.
    const { dark = false, customBgColor } = this.theme
    // An empty `customBgColor` becomes undefined, so no inline background is set that would
    // override the style sheet.
    const window = {
      orliId: partId(this),
      class: ['v-about-window', dark ? 'dark-theme' : 'light-theme'],
      style: { backgroundColor: customBgColor || undefined },
      width: 'auto',
      height: 'auto',
      draggable: false,
      darkTheme: dark,
      headerCls: 'v-about-window-header',
      bodyCls: 'v-about-window-body',
    }
    return (
      <ModalWindow {...window}>
        {{
          'fullsize-window-mask': () => <div class="v-about-window-mask" />,
          default: this.renderBody,
        }}
      </ModalWindow>
    )
  },
})
