import { type SignRow, signsByCode } from './signs-by-code.ts'

/** Open office programs bring a font along that has signs at private codes. These are similar ones that every device has. */
const rows: readonly SignRow[] = [
  [0xe001, '♦♦◆♦❍→✓●❍■❒◆❖♦⓿⓪ 📠❂  💾 💻✉✉✍ˆ˜•  ©@☺®⇨⇩⇦⇧✴📞→↓←↑✹✷✵❁🦋💡 ()₱ €'],
  [0xe080, '‰⏟⏞+<>⩽⩾ ∈ƒ…→√√√∥ˆˇ˘´`˜¯→  …  ()∡    ȷ′│/\\❑|'],
  [0xe0ac, 'ΓΔΘΛΞΠΣΥΦΨΩαβγδϵζηθικλμνξοπρστυϕχψωεϑϖ ςφ∂ı  ⊤ ←↑↓'],
  // as in Symbol from here on
  [0xe100, '!∀#∃%∍()✶+,-./:;<=>≅[]⊥{}~€≤∞ƒ♣♥♠↔←↑→↓°±≥×∝∂•÷≠≡≈…ℵℑℜ℘'],
  [0xe136, '⊗⊕∅∩∪⊃⊇⊄⊂⊆∈∉∇™∏√⋅¬∧∨⇔⇐⇒‹®©™∑           ∫            &'],
  // as in Zapf Dingbats
  [0xe200, '✂☎ ✈☛☞✍✎✎✓✔✗✘✙✚✛✜✡✢✣✤✥✫✬✭✮✯✰✲✳✴✵✶✷✸✹✿❄●❍■❏❐❑❒◆❖◗❙()()〈〉<><>[]{} '],
  [0xe240, '!♣◆♥♠➀➁➂➃➄➅➆➇➈➉➊➋➌➍➎➏➐➑➒➓➔→→ ➘➚➢➲➸'],
  // as in Webdings
  [0xe30f, '_□ ◄►▲▼⏪⏩⏮⏭⏸■●'],
  [0xe330, '✓'],
  [0xe346, '■'],
  [0xe34d, '●'],
  [0xe38d, '♫'],
  [0xe39d, '💻'],
  [0xe3a3, '📞'],
  [0xe3aa, '📁💾'],
  [0xe3d0, '✈'],
  [0xe3db, '🌏'],
  // as in Wingdings
  [0xe400, '✏✂     ☎ ✉✉'],
  [0xe41b, '💾💾✍✍      ☺😐☹ ☠  ✈ ❄✞✝ ✠✡❂  ●❍■□□❑❒♦♦◆❖♦¤✿❁“”'],
  [0xe448, '⓪①②③④⑤⑥⑦⑧⑨⑩⓿❶❷❸❹❺❻❼❽❾❿❢'],
  [0xe466, '·•▪○○◉  ❍▪□ ✦★✶✸✹✯⌖⌖◇□ ✪✰'],
  [0xe49d, '◄➢▲▼◄➲▲▼←→↑↓↖↗↙↘←→↑↓↖↗↙↘⇦⇨⇧⇩⇔⇕⇖⇗⇙⇘▫▫✗✓☒☑'],
  // as in Wingdings 2 and 3
  [0xe503, '✏✂✂ 📞'],
  [0xe51d, '☜☞☚☛☜☞☚☛☝☟☝☟☝☟☝☟ ✗✓☒☑☒☒'],
  [0xe548, '①②③④⑤⑥⑦⑧⑨⑩⓿❶❷❸❹❺❻❼❽❾❿ ✝✝'],
  [0xe570, '●●○○○◉  ▪▪■■□       ♦♦◆◆     ♦♦♦♦  ◖◗  ■'],
  [0xe5a5, '✚'],
  [0xe680, '←→↑↓        ←→↑↓↖↗↙↘←→↑↓↖↗↙↘⇦⇨⇧⇩⇖⇗⇙⇘'],
]

const signs = signsByCode(rows)

/** The sign that a private character stands for; undefined where nothing is like it. */
export const findOpenSign = (character: string): string | undefined =>
  signs.get(character)?.trim() || undefined

/** Where a font lacks such a sign, open office programs take it from their own. */
export const showOpenSigns = (text: string): string =>
  text.replace(/[\ue000-\ue6ff]/g, character => findOpenSign(character) ?? character)
