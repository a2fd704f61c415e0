declare module 'browserkeymap' {
  export default class Keymap<Binding> {
    constructor(bindings: Readonly<Record<string, Binding>>)
    /** The binding of a key name such as "Ctrl-Left". */
    lookup(name: string): Binding | undefined
    /** The name of the key that was pressed; null for keys without one. */
    static keyName(event: KeyboardEvent): string | null
  }
}
