/** The property under which a component receives the listener of an event: "click-link", `onClickLink`. */
export function listenerKey(event: string): string {
  const [name = '', ...argument] = event.split(':')
  // Two-way values arrive as `onUpdate:modelValue`, whatever way the event is written.
  return `on${[capitalized(camelCase(name)), ...argument.map(camelCase)].join(':')}`
}

function camelCase(name: string): string {
  const words = name.split(/[^\p{L}\p{N}]+|(?<=\p{Ll})(?=\p{Lu})/u).filter(Boolean)
  return words
    .map(word => word.toLowerCase())
    .map((word, position) => (position === 0 ? word : capitalized(word)))
    .join('')
}

function capitalized(word: string): string {
  return word.charAt(0).toUpperCase() + word.slice(1)
}
