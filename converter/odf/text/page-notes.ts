import type { XmlElement } from '../../xml/xml-element.ts'
import { readSettings } from '../read-settings.ts'

/**
 * Files note where their pages ended. Those that were converted without a window have notes, too, but as many paragraphs on
 * each page, whatever their height: nobody saw these pages. `settings` tell of the windows.
 */
export function hasTruePageNotes(settings: XmlElement | undefined): boolean {
  const items = readSettings(settings)
  return items.size === 0 || items.has('ViewId')
}
