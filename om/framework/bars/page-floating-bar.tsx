import { defineComponent } from 'vue'
import { i18nText } from '#om/strings/lookup.ts'
import { FloatingBarLabel } from './bar-labels.tsx'
import { PaperFloatingBar } from './paper-floating-bar.tsx'

/** A `PaperFloatingBar`, whose properties and events it passes on, with the number of the page. */
export const PageFloatingBar = defineComponent({
  name: 'PageFloatingBar',
  props: {
    currentPage: { type: Number, default: 0 },
    /** 0 while nobody knows */
    totalPage: { type: Number, default: 0 },
  },
  setup(props) {
    const total = () => props.totalPage || (props.currentPage > 0 ? '…' : 0)
    const counter = () => [
      <FloatingBarLabel text={i18nText('toolbar', 'page')} />,
      <FloatingBarLabel class="pager" text={`${props.currentPage} / ${total()}`} />,
    ]
    return () => <PaperFloatingBar>{{ pre: counter }}</PaperFloatingBar>
  },
})
