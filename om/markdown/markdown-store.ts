import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { Deferred } from '#common/waiting/deferred.ts'
import '#om/shell/stores/pinia.ts'
import { paperZoomConfig } from '#om/framework/stores/zoom-steps.ts'
import { createZoomableStore } from '#om/framework/stores/zoomable-store.ts'
import { loadTextPictures } from './rendering/loads.ts'
import { renderText, type TextStage } from './rendering/render-text.ts'
import type { TextPictures } from './rendering/text-pictures.ts'

/** The text shown, and its markup as soon as that is rendered. */
export const useMarkdownStore = defineStore('markdown', () => {
  const text = shallowRef('')
  const html = shallowRef<readonly string[]>([])
  /** Shows the pictures that the markup itself holds. Undefined where there are none, or they can't be shown. */
  const pictures = shallowRef<TextPictures>()
  const stage = shallowRef<TextStage>('top')
  let rendering = new AbortController()

  const getContent = (): string => text.value

  /** Gives whether the text, or its top, is rendered: false when another one, or none, has taken its place. */
  const updateContent = async (newText: string): Promise<boolean> => {
    cleanup()
    const { signal } = rendering
    text.value = newText
    const shown = new Deferred<boolean>()
    const show = async (markup: readonly string[], newStage: TextStage): Promise<void> => {
      const ownPictures = await loadTextPictures(markup, signal)
      // The whole text may be rendered before its top, or the text as it is written, has got its pictures.
      if (signal.aborted || stage.value === 'rendered') return
      pictures.value = ownPictures
      html.value = markup
      stage.value = newStage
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
    pictures.value = undefined
    stage.value = 'top'
  }

  return { text, html, pictures, stage, getContent, updateContent, cleanup }
})

export const useMarkdownZoomStore = createZoomableStore('markdown', paperZoomConfig)
