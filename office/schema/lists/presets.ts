import { levelPlaceholder } from './formats/list-formats.ts'
import type { ListLevelJson } from './level-attrs.ts'
import { listMaxLevel } from './list-max-level.ts'

/** What the nine levels of a list look like. */
export type ListPreset = readonly ListLevelJson[]

type LevelChange = (level: ListLevelJson, place: number) => ListLevelJson

/**
 * Nine levels that repeat the formats in turn. The text changes each time the formats start over; its
 * placeholder becomes that of the level.
 */
export function buildListPresetLevels(
  formats: readonly string[],
  texts?: readonly string[],
  adjust: LevelChange = level => level,
): ListPreset {
  const levels = Array.from({ length: listMaxLevel }, (_, place) => {
    const format = formats[place % formats.length]!
    const text = texts?.[Math.floor(place / formats.length) % texts.length]
    return adjust(text === undefined ? { format } : { format, text }, place)
  })
  return renumberListTexts(levels)
}

/** For texts with one placeholder: each then shows the number of its own level. */
export function renumberListTexts(levels: ListPreset): ListPreset {
  return levels.map((level, place) =>
    level.text ? { ...level, text: level.text.replace(levelPlaceholder, `%${place + 1}`) } : level,
  )
}

/** Changes the levels at these places, counted from 0, and leaves the others as they are. */
const at =
  (places: readonly number[], change: ListLevelJson): LevelChange =>
  (level, place) =>
    places.includes(place) ? { ...level, ...change } : level

/** The first level has a format of its own. Where the three formats start over, it is plain numbers that stand there. */
const decimalLater = at([3, 6], { format: 'decimal' })

/**
 * Counts by "I", "A" and "1", then by "i", "a" and "1" in turn. `text` is that of the first level, `texts` those of the others,
 * which change every three levels.
 */
function upperRoman(texts: readonly string[], text: string): ListPreset {
  const formats = ['lowerRoman', 'lowerLetter', 'decimal']
  return buildListPresetLevels(formats, texts, (level, place) => {
    if (place === 0) return { format: 'upperRoman', text }
    return place === 1 ? { ...level, format: 'upperLetter' } : level
  })
}

const outline: ListPreset = Array.from({ length: listMaxLevel }, (_, place) => ({
  format: 'decimal',
  text: Array.from({ length: place + 1 }, (_level, i) => `%${i + 1}.`).join(''),
  align: 'right',
}))

const latinLevels = buildListPresetLevels(
  ['decimal', 'decimal', 'upperLetter', 'lowerLetter'],
  ['%1.'],
  (level, place) => (place % 4 === 1 ? { ...level, text: '(%1)' } : level),
)

/** The first levels are counted in Chinese. Those that follow them are the same in all such lists: `latinLevels`. */
function cjk(...first: readonly (readonly [format: string, text: string])[]): ListPreset {
  const levels = [...first.map(([format, text]) => ({ format, text })), ...latinLevels]
  return renumberListTexts(levels.slice(0, listMaxLevel))
}

const legalTraditional = 'ideographLegalTraditional'
const countingTraditional = 'taiwaneseCountingThousand'
const legalSimplified = 'chineseLegalSimplified'
const countingSimplified = 'chineseCountingThousand'

/** The first preset is the default one, too. */
function withDefault(
  presets: Readonly<Record<string, ListPreset>>,
): ReadonlyMap<string, ListPreset> {
  const entries = Object.entries(presets)
  return new Map([...entries, ['default', entries[0]![1]]])
}

export const orderedListPresets = withDefault({
  decimalPeriod: buildListPresetLevels(['decimal', 'lowerLetter', 'lowerRoman'], ['%1.']),
  decimalParenthesis: buildListPresetLevels(
    ['decimal', 'lowerLetter', 'lowerRoman'],
    ['%1)', '(%1)', '%1.'],
  ),
  decimalParentheses: buildListPresetLevels(
    ['decimal', 'lowerLetter', 'lowerRoman'],
    ['(%1)', '%1)', '%1.'],
  ),
  decimalZeroPeriod: buildListPresetLevels(
    ['decimalZero', 'lowerLetter', 'lowerRoman'],
    ['%1.'],
    decimalLater,
  ),
  upperLetterPeriod: buildListPresetLevels(
    ['upperLetter', 'lowerLetter', 'lowerRoman'],
    ['%1.'],
    decimalLater,
  ),
  upperLetterParenthesis: buildListPresetLevels(
    ['upperLetter', 'lowerLetter', 'lowerRoman'],
    ['%1)', '(%1)', '%1.'],
    decimalLater,
  ),
  upperLetterParentheses: buildListPresetLevels(
    ['upperLetter', 'lowerLetter', 'lowerRoman'],
    ['(%1)', '%1)', '%1.'],
    decimalLater,
  ),
  lowerLetterPeriod: buildListPresetLevels(['lowerLetter', 'lowerRoman', 'decimal'], ['%1.']),
  lowerLetterParenthesis: buildListPresetLevels(
    ['lowerLetter', 'lowerRoman', 'decimal'],
    ['%1)', '(%1)', '%1.'],
  ),
  lowerLetterParentheses: buildListPresetLevels(
    ['lowerLetter', 'lowerRoman', 'decimal'],
    ['(%1)', '%1)', '%1.'],
  ),
  upperRomanPeriod: upperRoman(['%1.', '(%1)', '%1)'], '%1.'),
  upperRomanParenthesis: upperRoman(['%1.', '(%1)', '%1.'], '%1)'),
  upperRomanParentheses: upperRoman(['%1.', '%1)', '%1.'], '(%1)'),
  decimalOutline: outline,
  taiwaneseCountingIdeographicComma: cjk(
    [countingTraditional, '%1、'],
    [countingTraditional, '（%1）'],
  ),
  taiwaneseLegalCountingIdeographicComma: cjk(
    [legalTraditional, '%1、'],
    [countingTraditional, '%1、'],
    [countingTraditional, '（%1）'],
  ),
  taiwaneseCountingPeriod: cjk([countingTraditional, '%1.'], [countingTraditional, '(%1)']),
  taiwaneseCountingPresentationPeriod: cjk([countingTraditional, '%1.']),
  taiwaneseLegalCountingPresentationPeriod: cjk(
    [legalTraditional, '%1.'],
    [countingTraditional, '%1.'],
  ),
  chineseCountingIdeographicComma: cjk(
    [countingSimplified, '%1、'],
    [countingSimplified, '（%1）'],
  ),
  chineseLegalCountingIdeographicComma: cjk(
    [legalSimplified, '%1、'],
    [countingSimplified, '%1、'],
    [countingSimplified, '（%1）'],
  ),
  chineseCountingPeriod: cjk([countingSimplified, '%1.'], [countingSimplified, '(%1)']),
  chineseCountingPresentationPeriod: cjk([countingSimplified, '%1.']),
  chineseLegalCountingPresentationPeriod: cjk(
    [legalSimplified, '%1.'],
    [countingSimplified, '%1.'],
  ),
})

function bullets(signs: string, adjust?: LevelChange): ListPreset {
  return buildListPresetLevels(
    Array.from(signs, sign => `bullet_${sign}`),
    ['%1'],
    adjust,
  )
}

export const bulletListPresets = withDefault({
  bulletHollowSquare: bullets('●○■'),
  diamondxArrow3dSquare: bullets('❖➢■●◆➢■●◆'),
  arrowDiamondBullet: bullets('➔◆●', at([3, 6], { format: 'bullet_○' })),
  starHollowSquare: bullets('★○■', at([3, 6], { format: 'bullet_●' })),
  arrow3dHollowSquare: bullets('➢○■', at([3, 6], { format: 'bullet_●' })),
  checkbox: bullets('❏'),
  plus: bullets('+'),
  minus: bullets('-'),
})
