import type { ItemType } from '../types/item-type.ts'
import { shareLoad } from './share-load.ts'

/**
 * Scripts and style sheets that a type needs on the page before it handles a preview. None of the types here asks for any,
 * as what they need comes with their modules.
 */
export interface ExternalResources {
  readonly jsFiles?: readonly string[]
  readonly cssFiles?: readonly string[]
}

/** What is asked of the class of an item. */
export interface ResourceUser {
  /** the type whose view handler shows the items of this class */
  readonly type: ItemType
  getExternalResources?(): Promise<ExternalResources>
}

const loadsByType = new Map<ItemType, Promise<void>>()
const loadsByUrl = new Map<string, Promise<void>>()

/** Loads what the class names, once per type. */
export function loadExternalResources(itemClass: ResourceUser): Promise<void> {
  if (!itemClass.getExternalResources) return Promise.resolve()
  return shareLoad(loadsByType, itemClass.type, async () => {
    await loadResources((await itemClass.getExternalResources?.()) ?? {})
  })
}

async function loadResources({ jsFiles = [], cssFiles = [] }: ExternalResources): Promise<void> {
  await Promise.all([
    ...cssFiles.map(url => shareLoad(loadsByUrl, url, () => loadElement(styleSheet(url)))),
    ...jsFiles.map(url => shareLoad(loadsByUrl, url, () => loadElement(script(url)))),
  ])
}

function script(url: string): HTMLScriptElement {
  const element = document.createElement('script')
  element.type = 'text/javascript'
  // Inserted scripts run as they arrive unless this is off; these may build on one another.
  element.async = false
  element.src = url
  return element
}

function styleSheet(url: string): HTMLLinkElement {
  const element = document.createElement('link')
  element.rel = 'stylesheet'
  element.type = 'text/css'
  element.href = url
  return element
}

function loadElement(element: HTMLElement): Promise<void> {
  return new Promise((resolve, reject) => {
    element.onload = () => resolve()
    element.onerror = () => {
      element.remove()
      reject(new Error(`${element.outerHTML} could not be loaded.`))
    }
    document.head.append(element)
  })
}
