import { capitalize } from 'vue'

/** The property under which a component receives the listener of an event: "click-link", `onClickLink`. */
export function listenerKey(event: string): string {
  const [name = '', ...argument] = event.split(':')
  // Two-way values arrive as `onUpdate:modelValue`, whatever way the event is written.
  return `on${[capitalize(camelCase(name)), ...argument.map(camelCase)].join(':')}`
}

function camelCase(name: string): string {
  const words = name.split(/[^\p{L}\p{N}]+|(?<=\p{Ll})(?=\p{Lu})/u).filter(Boolean)
  return words
    .map(word => word.toLowerCase())
    .map((word, position) => (position === 0 ? word : capitalize(word)))
    .join('')
}
