import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'

interface Property {
  readonly attributes: Record<string, string>
  readonly children: Map<string, XmlElement>
}

/** Properties as a modern Word file writes them. What is said later about one replaces what was said before. */
export class PropertySet {
  readonly #properties = new Map<string, Property>()

  copy(): PropertySet {
    const copy = new PropertySet()
    for (const [name, { attributes, children }] of this.#properties) {
      copy.#properties.set(name, { attributes: { ...attributes }, children: new Map(children) })
    }
    return copy
  }

  /** Attributes that aren't named keep their value. */
  set(name: string, attributes: Readonly<Record<string, string | number>>): void {
    const known = this.#propertyOf(name).attributes
    for (const key in attributes) known[key] = String(attributes[key])
  }

  setValue(name: string, value: string | number): void {
    this.set(name, { 'w:val': value })
  }

  setFlag(name: string, isOn: boolean): void {
    this.set(name, { 'w:val': isOn ? '1' : '0' })
  }

  /** Puts an element into a property that is a list. It replaces the one with the same key. */
  setInside(name: string, child: XmlElement, key = child.name): void {
    this.#propertyOf(name).children.set(key, child)
  }

  inside(name: string, key: string): XmlElement | undefined {
    return this.#properties.get(name)?.children.get(key)
  }

  delete(name: string): void {
    this.#properties.delete(name)
  }

  clear(): void {
    this.#properties.clear()
  }

  find(name: string): XmlElement | undefined {
    const property = this.#properties.get(name)
    return property && makeElement(name, property.attributes, [...property.children.values()])
  }

  toElements(): XmlElement[] {
    return Array.from(this.#properties.keys(), name => this.find(name)!)
  }

  #propertyOf(name: string): Property {
    let property = this.#properties.get(name)
    if (!property) {
      property = { attributes: {}, children: new Map() }
      this.#properties.set(name, property)
    }
    return property
  }
}
