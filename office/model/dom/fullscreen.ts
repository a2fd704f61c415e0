const changeEvents = [
  'fullscreenchange',
  'webkitfullscreenchange',
  'mozfullscreenchange',
  'MSFullscreenChange',
]

let changeEvent: string | undefined

/** The name by which this web view tells of a change. The functions below take the standard names alone. */
export function getFullscreenChangeEventName(): string {
  changeEvent ??= changeEvents.find(name => `on${name}` in document) ?? 'fullscreenchange'
  return changeEvent
}

export function isFullscreen(document: Document, element: Element): boolean {
  return document.fullscreenElement === element
}

export function exitFullscreen(document: Document): Promise<void> {
  return document.exitFullscreen()
}

export function requestFullscreen(element: Element): Promise<void> {
  return element.requestFullscreen()
}

/** Rejected with a plain text, not an error, for an element that is in no document. */
export async function toggleFullscreen(element: Element): Promise<void> {
  const { ownerDocument } = element
  if (!element.isConnected) throw 'Given element is not attached to a document.'
  await (isFullscreen(ownerDocument, element)
    ? exitFullscreen(ownerDocument)
    : requestFullscreen(element))
}
