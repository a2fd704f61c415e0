/*
 * Makes paragraphs with random text, marks and attributes, and the lists that they name, for
 * trying out how lines are measured. `randomParagraph` draws everything from one generator that
 * its seed starts, so a seed stands for one paragraph. That holds only while the draws keep their
 * number and order: one more `pick` or `maybe` changes all that comes after it. The same goes for
 * adding to the arrays that are picked from.
 */
import type { AttrsJson, MarkJson, NodeJson } from '../../document-json.ts'
import { sizeMark } from '../../fonts/size-mark.ts'

/** Pieces of text in scripts that break their lines in ways of their own. */
const texts = [
  'The invoice (no. BILL-1234) reached us in spring; the well-known agency had sent it to https://example.com/accounts/2024 — by mistake? “We’ll pay on 3/4,” said Zoë, “or −5 % less!”',
  'Incomprehensibilities Donaudampfschifffahrtsgesellschaft and twenty-one others',
  'Страница загружается быстро, если файл невелик; Η σελίδα φορτώνει γρήγορα.',
  '春天的早晨，小镇上的人们都起得很早。河边的柳树（去年才种下的）已经长高了！有人带了 3 本书。',
  '東京タワーの近くで、友だちと「ラーメン」を食べました。値段は900円でした。',
  '오늘은 날씨가 매우 좋아서 공원에 갔습니다. 사람들이 많았어요!',
  'وصلت الرسالة في الصباح الباكر، وكان الطريق إلى المدينة طويلاً. ولم يكن معهم سوى 25 ديناراً.',
  'המכתב הגיע בבוקר מוקדם, והדרך אל העיר הייתה ארוכה. היו להם רק 25 שקלים.',
  'เช้าวันนี้อากาศดีมาก ชาวบ้านตื่นแต่เช้าเพื่อไปตลาดริมแม่น้ำ',
  'नदी के किनारे बसे गाँव में सुबह जल्दी होती है। बच्चे स्कूल जाते हैं।',
] as const

const fonts = ['Arial', 'Times New Roman', 'Courier New', 'Calibri', 'Georgia', 'Verdana'] as const
const sizes = [6, 8, 9, 10.5, 11, 12, 14, 18, 24, 40] as const

/** The same numbers for the same seed. */
function createRandom(seed: number): () => number {
  // The state is private to each generator and wraps around in 32 bits. The result is made
  // unsigned before the division, so it is from 0 up to, but never, 1.
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

/** Lists for the paragraphs, by the ids that these name. */
export const randomLists = {
  bullets: { type: 'ul', configs: [{ start: 1, format: 'bullet_•', text: '%1', align: 'left' }] },
  numbers: {
    type: 'ol',
    configs: [
      { start: 8, format: 'decimal', text: 'Article %1.', align: 'left' },
      { start: 1, format: 'lowerLetter', text: '%1.%2)', align: 'left' },
    ],
  },
}

/** A paragraph that has some of all that makes lines longer, shorter, higher or lower. */
export function randomParagraph(seed: number): NodeJson {
  const random = createRandom(seed)
  // As `random` stays below 1, the index stays inside the array, which must not be empty.
  const pick = <T>(all: readonly T[]): T => all[Math.floor(random() * all.length)]!
  const maybe = (share: number) => random() < share

  const marks = (): MarkJson[] => {
    const all: MarkJson[] = [
      sizeMark(pick(sizes)),
      { _: 'font_family', value: pick(fonts), eastAsia: pick(fonts), complexScript: pick(fonts) },
    ]
    if (maybe(0.2)) all.push({ _: 'strong' })
    if (maybe(0.2)) all.push({ _: 'em' })
    if (maybe(0.1)) all.push({ _: pick(['superscript', 'subscript'] as const) })
    if (maybe(0.1)) all.push({ _: 'letter_spacing', value: pick([-0.5, 1, 3]) })
    return all
  }
  // Pieces without marks of their own share this very array, as do tabs and breaks, so styles that
  // are kept by the identity of their marks are found again.
  const look = marks()
  const content: NodeJson[] = []
  // From none to five pieces; the number is drawn once, before the loop. With none, the paragraph
  // is empty, which has to be measured as well.
  for (let pieces = Math.floor(random() * 6); pieces > 0; pieces--) {
    const text = pick(texts)
    // Starts in the first half of the text and takes at least one unit. With 40 units and two
    // draws of 0.5, it starts at 10 and ends before 31, so the piece has 21. Pieces may begin and
    // end inside words, and `slice` cuts off what would go past the end.
    const from = Math.floor(random() * text.length * 0.5)
    const piece = text.slice(from, from + 1 + Math.floor(random() * text.length))
    content.push({ type: 'text', text: piece, marks: maybe(0.4) ? marks() : look })
    if (maybe(0.2)) content.push({ type: 'tab', marks: look })
    if (maybe(0.1)) content.push({ type: 'hard_break', marks: look })
  }
  // Undefined is among the choices so that defaults are tried too: without a `lineHeight`, a line
  // box may decide how high the lines are.
  const attrs: AttrsJson<'paragraph'> = {
    textMarks: look,
    lineHeight: pick([undefined, 0.8, 0.95, 1, 1.15, 1.5, 2]),
    textAlign: pick([undefined, 'center', 'right', 'justify']),
    paddingTop: pick([undefined, 3.3, 12]),
    paddingBottom: pick([undefined, 5]),
  }
  if (maybe(0.4)) {
    Object.assign(attrs, { indentLeft: 40, indentFirst: pick([0, 40, 75]), indentRight: 22.5 })
  }
  if (maybe(0.3))
    attrs.tabStops = [
      { pos: 120, type: 'left' },
      { pos: 300, type: pick(['right', 'center']) },
    ]
  if (maybe(0.3)) Object.assign(attrs, { listId: pick(['bullets', 'numbers']), listLevel: 0 })
  return { type: 'paragraph', attrs, content }
}
