import { getGlobalProperties } from '../app-properties.ts'
import { makePlugin } from '../plugin.ts'
import { Scrollbar } from './scrollbar.tsx'

/** What holds for every scrollbar of an app. */
export interface ScrollbarOptions {
  /** px; in place of the minimum lengths that scrollbars have by themselves */
  minLength?: number
}

export const ScrollbarPlugin = makePlugin(
  { components: Scrollbar },
  (app, options?: ScrollbarOptions) => {
    const properties = getGlobalProperties(app)
    if (properties) properties.$scrollbar = options
  },
)

declare module 'vue' {
  interface ComponentCustomProperties {
    $scrollbar?: ScrollbarOptions
  }
}
