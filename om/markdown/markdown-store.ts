import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { Deferred } from '#common/deferred.ts'
import '#om/shell/stores/pinia.ts'
import { paperZoomConfig } from '#om/framework/stores/zoom-steps.ts'
import { createZoomableStore } from '#om/framework/stores/zoomable-store.ts'
import { preparePictures } from './rendering/loads.ts'
import { renderText } from './rendering/render-text.ts'

/** The text shown, and its markup as soon as that is rendered. */
export const useMarkdownStore = defineStore('markdown', () => {
  const text = shallowRef('')
  const html = shallowRef<readonly string[]>([])
  /** All of it is there: not only the top, or the text as it is written. */
  const isRendered = shallowRef(false)
  let rendering = new AbortController()

  const getContent = (): string => text.value

  /** Gives whether the text, or its top, is rendered: false when another one, or none, has taken its place. */
  const updateContent = async (newText: string): Promise<boolean> => {
    cleanup()
    const { signal } = rendering
    text.value = newText
    const shown = new Deferred<boolean>()
    const show = async (markup: readonly string[], isAll: boolean): Promise<void> => {
      await preparePictures(markup)
      // What was ready sooner may have waited longer for its pictures.
      if (signal.aborted || isRendered.value) return
      html.value = markup
      isRendered.value = isAll
      shown.resolve(true)
    }
    signal.addEventListener('abort', () => shown.resolve(false))
    renderText(newText, signal, show).catch(shown.reject)
    return shown.promise
  }

  const cleanup = (): void => {
    rendering.abort()
    rendering = new AbortController()
    text.value = ''
    html.value = []
    isRendered.value = false
  }

  return { text, html, isRendered, getContent, updateContent, cleanup }
})

export const useMarkdownZoomStore = createZoomableStore('markdown', paperZoomConfig)
