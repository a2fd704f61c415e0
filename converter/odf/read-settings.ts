import { elements, ownText, type XmlElement } from '../xml/xml-element.ts'

/** What a program keeps with a file about its own work, by name. */
export function readSettings(settings: XmlElement | undefined): ReadonlyMap<string, string> {
  return new Map(settings ? listItems(settings) : [])
}

function listItems(parent: XmlElement): [name: string, value: string][] {
  return elements(parent).flatMap((item): [string, string][] => {
    const name = item.attributes['config:name']
    return item.name === 'config:config-item' && name ? [[name, ownText(item)]] : listItems(item)
  })
}
