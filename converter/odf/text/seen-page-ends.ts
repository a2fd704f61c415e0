import type { XmlElement } from '../../xml/xml-element.ts'
import { readSettings } from '../read-settings.ts'

/**
 * Whether the page ends that a file notes are those that its author saw. Files that were converted without a window note one
 * after every so many paragraphs, whatever their height. Of their settings, `ViewId` is missing, which belongs to a window.
 */
export function hasSeenPageEnds(settings: XmlElement | undefined): boolean {
  const items = readSettings(settings)
  return items.size === 0 || items.has('ViewId')
}
