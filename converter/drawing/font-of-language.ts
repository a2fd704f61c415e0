import { traditionalChinese } from '../traditional-chinese.ts'
import type { ThemeFonts } from './theme.ts'

/** Themes name fonts by script, where texts name their language. Languages are compared in small letters. */
type Scripts = readonly (readonly [language: RegExp, script: string])[]

const eastAsian: Scripts = [
  [/^ja/, 'Jpan'],
  [/^ko/, 'Hang'],
  [traditionalChinese, 'Hant'],
  [/^zh/, 'Hans'],
]

const complex: Scripts = [
  [/^(?:ar|fa|ur|ps|ug)\b/, 'Arab'],
  [/^(?:he|yi)\b/, 'Hebr'],
  [/^(?:hi|mr|ne)\b/, 'Deva'],
  [/^th\b/, 'Thai'],
  [/^km\b/, 'Khmr'],
  [/^lo\b/, 'Laoo'],
  [/^bn\b/, 'Beng'],
  [/^gu\b/, 'Gujr'],
  [/^pa\b/, 'Guru'],
  [/^ta\b/, 'Taml'],
  [/^te\b/, 'Telu'],
  [/^kn\b/, 'Knda'],
  [/^ml\b/, 'Mlym'],
  [/^or\b/, 'Orya'],
  [/^si\b/, 'Sinh'],
]

/** For languages of East Asia */
export const eastAsianFontOf = (fonts: ThemeFonts, language: string): string | undefined =>
  findFont(fonts, language, eastAsian)

/** For languages such as Hebrew, whose letters programs call complex */
export const complexFontOf = (fonts: ThemeFonts, language: string): string | undefined =>
  findFont(fonts, language, complex)

function findFont({ scripts }: ThemeFonts, language: string, known: Scripts): string | undefined {
  const name = language.toLowerCase()
  const script = known.find(([languages]) => languages.test(name))?.[1]
  return script === undefined ? undefined : scripts?.get(script)
}
