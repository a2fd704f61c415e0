import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import '#om/shell/stores/pinia.ts'
import { paperZoomConfig } from '#om/framework/stores/zoom-steps.ts'
import { createZoomableStore } from '#om/framework/stores/zoomable-store.ts'
import { preparePictures } from './rendering/loads.ts'
import { renderInWorker } from './rendering/worker-requests.ts'

/** The text shown, and its markup as soon as that is rendered. */
export const useMarkdownStore = defineStore('markdown', () => {
  const text = shallowRef('')
  const html = shallowRef<readonly string[]>([])
  let rendering = new AbortController()

  const getContent = (): string => text.value

  /** Gives whether the text is rendered: false when another one, or none, has taken its place. */
  const updateContent = async (newText: string): Promise<boolean> => {
    cleanup()
    const { signal } = rendering
    text.value = newText
    try {
      const markup = await renderInWorker(newText, signal)
      await preparePictures(markup)
      if (!signal.aborted) html.value = markup
    } catch (error) {
      if (!signal.aborted) throw error
    }
    return !signal.aborted
  }

  const cleanup = (): void => {
    rendering.abort()
    rendering = new AbortController()
    text.value = ''
    html.value = []
  }

  return { text, html, getContent, updateContent, cleanup }
})

export const useMarkdownZoomStore = createZoomableStore('markdown', paperZoomConfig)
