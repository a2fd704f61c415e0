/**
 * How the letters of a text stand beside each other. Browsers set some pairs closer ("kerned") and draw others as one sign,
 * such as "fi" ("joined"). Office programs do so only where a text asks for it: elsewhere each letter has its own room
 * ("apart").
 */
export const letterFits = ['joined', 'kerned', 'apart'] as const

export type LetterFit = (typeof letterFits)[number]

/** Otherwise browsers set two East Asian points or brackets closer, and quotes in fonts where these are as wide. */
const separatePoints = { 'text-spacing-trim': 'space-all' }

/** What style sheets say of each */
export const fitStyles: Readonly<Record<LetterFit, Readonly<Record<string, string>>>> = {
  joined: {
    'font-kerning': 'auto',
    'font-variant-ligatures': 'normal',
    ...separatePoints,
  },
  // Needs no `separatePoints`: only texts with `hasSeparateLetters` are drawn so, which have no East Asian points, and their
  // quotes stand as close on the canvas that measures them.
  kerned: { 'font-kerning': 'auto', 'font-variant-ligatures': 'none' },
  apart: { 'font-kerning': 'none', 'font-variant-ligatures': 'none', ...separatePoints },
}

/**
 * Characters that fonts need not join, such as Latin, Greek and Cyrillic letters, and "ﬁ", which is one character. Texts with
 * any others are drawn as "joined", whatever they ask for: Arabic letters, say, can't be read otherwise.
 */
const separateLetters =
  /^[\x20-\u02ff\u0370-\u0482\u048a-\u058f\u1e00-\u1fff\u2000-\u200b\u2010-\u2027\u202f-\u2060\u2070-\u20cf\u2100-\u2bff\ufb00-\ufb17\ufeff]*$/

export const hasSeparateLetters = (text: string): boolean => separateLetters.test(text)

/** Letters of Arabic and other scripts that are written in one stroke: browsers keep them so, whatever the spacing. */
export const inOneStroke = /[\u0620-\u07ff\u0840-\u08ff\u1800-\u18af\ufb50-\ufdff\ufe70-\ufefc]/

/** Pairs that fonts may draw as one sign. A character without width (U+200C) between them prevents it. */
const joinedPairs = /([ftT])(?=[bfhijklt])/g

export const withoutLigatures = (text: string): string => text.replace(joinedPairs, '$1\u200c')

const eastAsianPoints =
  '\\u3001\\u3002\\u3008-\\u3011\\u3014-\\u301f\\u30fb\\uff00-\\uff20\\uff3b-\\uff65'
const quotes = '\\u2018-\\u201d'

/** East Asian points and brackets beside each other or a quote, which canvases set closer than the page has them */
const closePoints = new RegExp(
  `[${eastAsianPoints}](?=[${eastAsianPoints}${quotes}])|[${quotes}](?=[${eastAsianPoints}])`,
  'g',
)

/** Beside East Asian letters, quotes are mostly of their font, in which they are as wide as points. */
const closeSigns = new RegExp(`[${eastAsianPoints}${quotes}](?=[${eastAsianPoints}${quotes}])`, 'g')

const eastAsianLetter = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]/u

export const withPointsApart = (text: string): string =>
  text.replace(eastAsianLetter.test(text) ? closeSigns : closePoints, '$&\u200c')
