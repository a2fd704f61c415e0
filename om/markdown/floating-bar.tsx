/*
 * Draws the floating bar of the Markdown view from its zoom store, which is looked up once and
 * read at each render.
 */
import { defineComponent } from 'vue'
import { handToolProps, zoomProps } from '#om/framework/bars/bar-props.ts'
import { PaperFloatingBar } from '#om/framework/bars/paper-floating-bar.tsx'
import { useMarkdownZoomStore } from './markdown-store.ts'

export const FloatingBar = defineComponent({
  name: 'FloatingBar',
  setup() {
    const zoom = useMarkdownZoomStore()
    return () => <PaperFloatingBar {...zoomProps(zoom)} {...handToolProps()} />
  },
})
