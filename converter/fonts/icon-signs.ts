import { fileFonts } from '#common/fonts/file-fonts.ts'
import { hasFont } from '#common/fonts/has-font.ts'
import { type SignRow, signsByCode } from './signs-by-code.ts'

/**
 * Templates have icons as private letters of fonts that only their author had, mostly of one that `usualIcons` finds. These
 * are signs for them that every device has.
 */
const rows: readonly SignRow[] = [
  [0xf000, '🍸♫🔍✉♥★☆👤🎞▦▦☰✔✖🔍 🔍 📶⚙🗑🏠📄🕒 ↓↓↑📥▶↻  ↻☰🔒⚑🎧🔈🔉🔊  🏷🏷📖🔖🖨📷'],
  [0xf03a, '☰  📹🖼 ✎📍◐💧📝↗☑✥⏮⏮⏪▶⏸■⏩ ⏭⏭⏏❮❯⊕⊖⊗✔❓ℹ⌖⊗✔⊘ ←→↑↓↪⤢⤡✚−✱❗🎁🍃🔥👁  ⚠✈📅🔀💬'],
  [0xf076, '🧲▲▼🔁🛒📁📂↕↔ 📊  📷🔑⚙💬👍👎★♡→ 📌↗ →🏆 ↑🍋📞□🔖📞   🔓💳   📢🔔 ☞☜☝☟←→↑↓🌐🔧☰ ▼💼'],
  [0xf0b2, '✥'],
  [0xf0c0, '👥🔗☁⚗✂📄📎💾■☰☰☰  ▦ ✨🚚    💵▼▲◀▶ ↕▼▲ ✉ ↺⚖ 💬💬⚡ ☂📋💡⇄↓↑ ⚕⚕💼🔔☕🍴📄🏢🏥🚑⚕✈'],
  [0xf0fc, '🍺 ⊞ «»  ‹›  🖥💻📱📱○“”  ●↩ 📁📂  ☺☹😐🎮⌨⚐🏁   ↩★➤   ?ℹ!   🧩 🎤 🛡📅 🚀 ←'],
  [0xf138, '→↑↓  ⚓🔓 🎯…  ▶ ⊟   ☑📝↗ 🧭    €£$₹¥₽₩₿📄📄'],
  [0xf164, '👍👎'],
  [0xf175, '↓↑←→'],
  [0xf182, '👩👨 ☀☾🗄🐛'],
  [0xf192, '◉♿   🚀 ✉  🏛🎓'],
  [0xf1ac, '📠🏢👤 🐾'],
  [0xf1b8, '♻🚗🚕🌳    🗄📄📄📄📄🖼'],
  [0xf1d8, '✈✈↺○'],
  [0xf1e2, '💣⚽  🔌   📰📶🖩'],
  [0xf1f6, '🔕 🗑©@ 🖌🎂📈 ◔📈    🚲🚌'],
  [0xf217, '🛒🛒 🚢   ♥'],
  [0xf236, '🛏 🚆🚇'],
  [0xf240, '🔋🔋🔋🔋🔋'],
  [0xf250, '⌛⌛⏳⌛⌛'],
  [0xf271, '📅📅📅📅 📍 🗺🗺💬💬'],
  [0xf290, '🛍🛒'],
  [0xf2b5, '🤝✉  👤👤👤👤👤👤  👤👤👤   🌡🌡🌡🌡🌡'],
  [0xf2dc, '❄'],
]

const signs = signsByCode(rows)

const usualIcons = /awesome/i
const otherIcons =
  /icon|glyph|icomoon|fontello|themify|entypo|typicons|et-line|simple-line|segoe (?:mdl2|fluent)|material symbols|feather/i

const privateLetters = /[\ue000-\uf8ff]/g

/** As wide as an icon */
const blank = '\u2003'

/** `text` with signs for the icons of a font that is missing. What nothing is like leaves its place empty. */
export function showIcons(font: string, text: string): string {
  if (text.search(privateLetters) < 0 || !isMissingIconFont(font)) return text
  const isUsual = usualIcons.test(font)
  return text.replace(privateLetters, icon => (isUsual && signs.get(icon)?.trim()) || blank)
}

const isMissingIconFont = (font: string): boolean =>
  (usualIcons.test(font) || otherIcons.test(font)) &&
  !fileFonts.has(font.toLowerCase()) &&
  !hasFont(font)
