import { Parser } from 'htmlparser2'
import { type FunctionalComponent, h, type PropType, type VNode } from 'vue'
import { isSafeLink } from '#common/markup/safe-url.ts'

interface RichTextProps {
  text?: string
  /** Tags that become elements. Of any other, only the content is shown. */
  parseTags?: readonly string[]
  /** Attributes kept besides `class` and `style` */
  allowAttrs?: readonly string[]
  /** Tags whose elements report clicks */
  linkTags?: readonly string[]
  /** Whether a click on a link ends there */
  stopPropagation?: boolean
}

type Attributes = Readonly<Record<string, string>>

type RichTextEmits = {
  'click-link': (linkId: string | undefined, attributes: Attributes) => void
}

interface RichNode {
  readonly tag: string
  readonly attributes: Attributes
  readonly onClick: ((event: MouseEvent) => void) | undefined
  readonly children: RichContent[]
}

type RichContent = RichNode | string

const alwaysKept = ['class', 'style']

/**
 * Shows a text with a little markup, such as links and line breaks. A click on a link is reported with
 * the value of the link's attribute "link-id".
 */
export const RichText: FunctionalComponent<RichTextProps, RichTextEmits> & {
  componentName: string
} = (props, { emit }) => {
  // Vue has filled in the defaults of `RichText.props`.
  const { text, parseTags, allowAttrs, linkTags } = props as Required<RichTextProps>
  const tags = new Set(parseTags)
  const keptNames = new Set([...alwaysKept, ...allowAttrs])
  const content: RichContent[] = []
  const open: RichNode[] = []
  const current = () => open.at(-1)?.children ?? content

  const clickHandler = (linkId: string | undefined, attributes: Attributes) => {
    return (event: MouseEvent) => {
      if (props.stopPropagation) event.stopPropagation()
      emit('click-link', linkId, attributes)
    }
  }

  const parser = new Parser({
    onopentag(tag, written) {
      if (!tags.has(tag)) return
      const attributes = Object.fromEntries(
        Object.entries(written).filter(
          ([name, value]) => keptNames.has(name) && (name !== 'href' || isSafeLink(value)),
        ),
      )
      // The page that a link opens must not reach back to this one.
      if (attributes.target && attributes.target !== '_self') attributes.rel = 'noopener'
      const onClick = linkTags.includes(tag)
        ? clickHandler(written['link-id'], attributes)
        : undefined
      const node: RichNode = { tag, attributes, onClick, children: [] }
      current().push(node)
      open.push(node)
    },
    ontext(run) {
      current().push(run)
    },
    onclosetag(tag) {
      if (tags.has(tag)) open.pop()
    },
  })
  parser.end(text)
  return content.map(draw)
}

RichText.componentName = 'RichText'
RichText.emits = ['click-link']
RichText.props = {
  text: { type: String, default: '' },
  parseTags: {
    type: Array as PropType<readonly string[]>,
    default: () => ['br', 'li', 'ul', 'ol', 'a', 'span', 'b', 'p'],
  },
  allowAttrs: { type: Array as PropType<readonly string[]>, default: () => [] },
  linkTags: { type: Array as PropType<readonly string[]>, default: () => ['a', 'span'] },
  stopPropagation: Boolean,
}

function draw(content: RichContent): VNode | string {
  if (typeof content === 'string') return content
  const { tag, attributes, onClick, children } = content
  return h(tag, { ...attributes, onClick }, children.map(draw))
}
