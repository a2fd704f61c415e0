/** The functions whose arguments are being read while a formula is measured. */
export class DimensionHelper {
  readonly #calls: { readonly name: string; argCount: number }[] = []

  enter(name: string): void {
    this.#calls.push({ name, argCount: 0 })
  }

  leave(): void {
    this.#calls.pop()
  }

  countArguments(count: number): void {
    const call = this.#calls.at(-1)
    if (call) call.argCount += count
  }

  some(test: (name: string, argCount: number) => boolean): boolean {
    return this.#calls.some(({ name, argCount }) => test(name, argCount))
  }
}
