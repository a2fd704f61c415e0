import { DigitNumberFormat } from './digit-number-format.ts'
import { NumberFormat } from './number-format.ts'

/** Counts the tens up to 99; larger numbers are written digit by digit. */
export class CjkTensNumberFormat extends DigitNumberFormat {
  readonly tenDigit: string

  constructor(digits: Iterable<string>, tenDigit: string) {
    super(digits)
    this.tenDigit = tenDigit
  }

  override write(n: number): string {
    if (n < 10 || n >= 100) return super.write(n)
    const tens = Math.floor(n / 10)
    const units = n % 10
    return (tens > 1 ? super.write(tens) : '') + this.tenDigit + (units ? super.write(units) : '')
  }

  /** Tens aren't written digit by digit, as they would be read here. */
  override read(_text: string): number {
    return Number.NaN
  }
}

export interface CjkCountingSigns {
  /** for 0 to 9 */
  readonly digits: Iterable<string>
  /** ten, hundred, thousand */
  readonly units: Iterable<string>
  /** 10⁴, 10⁸, 10¹² */
  readonly groups: Iterable<string>
  /** 10 to 19 begin with the ten alone; true when absent */
  readonly suppressTenDigit?: boolean
}

/** Numbers as they are spoken, in groups of four digits. */
export class CjkCountingNumberFormat extends NumberFormat {
  readonly digits: readonly string[]
  readonly units: readonly string[]
  readonly groups: readonly string[]
  readonly suppressTenDigit: boolean

  constructor({ digits, units, groups, suppressTenDigit = true }: CjkCountingSigns) {
    super()
    this.digits = [...digits]
    this.units = [...units]
    this.groups = [...groups]
    this.suppressTenDigit = suppressTenDigit
  }

  override write(n: number): string {
    if (n === 0) return this.digits[0]!
    const decimal = String(n)
    let text = ''
    for (let end = decimal.length, index = 0; end > 0; end -= 4, index++) {
      const group = decimal.slice(Math.max(end - 4, 0), end)
      const written = this.#writeGroup(group, end <= 4)
      if (written) text = written + this.#groupSign(index) + text
    }
    return text
  }

  /** From the last digit up: of the zeros between two digits one is written. */
  #writeGroup(group: string, isHighest: boolean): string {
    const startsWithTen =
      this.suppressTenDigit && isHighest && group.length === 2 && group.startsWith('1')
    let text = ''
    let isZeroDue = false
    for (let place = 0; place < group.length; place++) {
      const digit = Number(group[group.length - 1 - place])
      if (digit > 0) {
        const sign = startsWithTen && place === 1 ? '' : this.digits[digit]
        text = sign + (place > 0 ? this.units[place - 1]! : '') + text
        isZeroDue = true
      } else if (isZeroDue) {
        text = this.digits[0] + text
        isZeroDue = false
      }
    }
    return text
  }

  /** Beyond the largest group its sign is repeated. */
  #groupSign(index: number): string {
    if (index === 0) return ''
    const repeats = Math.floor((index - 1) / 3)
    return this.groups[(index - 1) % 3] + this.groups[2]!.repeat(repeats)
  }
}
