/*
 * Draws the elements of running text, such as paragraphs, lists, headings, tables and tips, with
 * the kit's classes on them. The plain ones are made by `styledElement` and differ only in tag,
 * class and an optional lead; the others have props or markup of their own. `vTypoPlugin`
 * registers every value this module exports, so an export that is not a component would be handed
 * to it too.
 */
import { defineComponent, h, type VNodeChild } from 'vue'
import { isSafeLink } from '#common/markup/safe-url.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { slugify } from '#kit/core/text/slugify.ts'
import '#kit/core/theme.css'
import './typography.css'

interface StyledElement {
  /** Of the component */
  readonly name: string
  readonly tag: string
  readonly class: string
  /** Draws what stands before the content. */
  readonly before?: () => VNodeChild
}

/** A component that draws its slot in an element */
function styledElement({ name, tag, class: className, before }: StyledElement) {
  return defineComponent({
    name,
    render() {
      // Either part may be missing; Vue shows nothing for undefined.
      return h(tag, { class: className }, [before?.(), this.$slots.default?.()])
    },
  })
}

/**
 * A function, because every `Li` needs a vnode of its own. It is decoration, so screen readers
 * skip it.
 */
const bullet = () => <span class="bullet-dot" aria-hidden="true" />

export const Hr = defineComponent({ name: 'Hr', render: () => <hr class="v-hr" /> })
export const P = styledElement({ name: 'P', tag: 'p', class: 'v-p' })
export const A = styledElement({ name: 'A', tag: 'a', class: 'v-a' })
export const Blockquote = styledElement({
  name: 'Blockquote',
  tag: 'blockquote',
  class: 'v-blockquote',
})
export const Code = styledElement({ name: 'Code', tag: 'div', class: 'v-code' })
export const List = styledElement({ name: 'List', tag: 'ul', class: 'v-list' })
export const Li = styledElement({ name: 'Li', tag: 'li', class: 'v-li', before: bullet })
export const Divider = styledElement({ name: 'Divider', tag: 'div', class: 'v-divider' })

/** A heading that can be linked to */
export const Header = defineComponent({
  name: 'Header',
  props: {
    text: { type: String, default: '' },
    level: {
      type: [Number, String],
      default: 1,
      // Compared as a string, so 3 and "3" both pass, while 0, 7 and 1.5 do not.
      validator: (level: unknown) => /^[1-6]$/.test(String(level)),
    },
    /** Address of the page, for the link to this heading */
    baseUrl: { type: String, default: '' },
    /** Used instead of the link to this heading */
    href: { type: String, default: '' },
  },
  render() {
    const { text, level, baseUrl, href, $slots } = this
    // Taken from `text` alone: what the slot draws has no influence on the id.
    const slug = slugify(text)
    // With `baseUrl` "/docs" and slug "setup" this gives "/docs#setup"; without a `baseUrl` it is
    // the bare fragment "#setup".
    const url = href || `${baseUrl}#${slug}`
    // An address that `isSafeLink` turns down leaves the mark visible but without a target.
    const link = (
      <a class="anchor" href={isSafeLink(url) ? url : undefined}>
        {' # '}
      </a>
    )
    // The slot replaces the text but not the mark, which depends on `text` or `href` being given.
    const content = [(text || href) && link, $slots.default?.() ?? text]
    return h(`h${level}`, { id: slug, class: ['v-header', `level-${level}`] }, content)
  },
})

export const TypoText = defineComponent({
  name: 'TypoText',
  props: { code: Boolean, strong: Boolean },
  render() {
    const { code, strong } = this
    const classes = { 'v-text--strong': strong, 'v-text--code': code }
    // `code` changes the tag as well as the class, `strong` only the class.
    return h(code ? 'code' : 'span', { class: classes }, this.$slots.default?.())
  },
})

export const Table = defineComponent({
  name: 'Table',
  render() {
    const table = () => <table class="v-typo-table">{this.$slots.default?.()}</table>
    return <Scrollbar>{{ default: table }}</Scrollbar>
  },
})

/**
 * A type that is missing here gets the title "Error", but its name still goes into the class list
 * as given.
 */
const tipTitles = new Map([
  ['info', 'Info'],
  ['warn', 'Warning'],
])

export const TypoTip = defineComponent({
  name: 'TypoTip',
  props: {
    /** "info" or "warn"; with anything else, the tip presents an error. */
    type: { type: String, default: 'info' },
  },
  render() {
    return (
      <div class={['v-typo-tip', this.type]}>
        <p class="tip-title">{tipTitles.get(this.type) ?? 'Error'}</p>
        <p class="tip-content">{this.$slots.default?.()}</p>
      </div>
    )
  },
})
