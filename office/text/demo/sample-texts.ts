/*
 * Holds five sample paragraphs as constant data, each with a name and the base direction that it
 * is laid out in. Latin, Chinese and Thai run from left to right, Arabic and Hebrew from right to
 * left. Nothing is computed here, and the list and its fields are readonly.
 */
import type { TextDirection } from '#common/text/characters/text-direction.ts'

export interface SampleText {
  readonly name: string
  /**
   * Stated for each sample, not derived from its text: the Arabic and Hebrew ones also hold the
   * number 25, whose digits run from left to right.
   */
  readonly direction: TextDirection
  readonly text: string
}

/** A paragraph for each way in which scripts break their lines. */
export const sampleTexts: readonly SampleText[] = [
  {
    name: 'Latin',
    direction: 'ltr',
    text: 'The invoice (no. BILL-1234) reached us in spring; the well-known agency had sent it to https://example.com/accounts/2024 — by mistake? Nobody knew. “We’ll pay on 3/4,” said Zoë, “or −5 % less!” Half the café agreed, and the naïve façade held until twenty-one past noon.',
  },
  {
    name: 'Chinese',
    direction: 'ltr',
    text: '春天的早晨，小镇上的人们都起得很早。河边的柳树（去年才种下的）已经长高了！孩子们背着书包，沿着石板路往学校走；有人带了 3 本书，有人什么也没带。老人说“今天的风真大”然后笑了起来。你在《山海经》里读过这样的地方吗？没有人知道。',
  },
  {
    name: 'Arabic',
    direction: 'rtl',
    text: 'وصلت الرسالة في الصباح الباكر، وكان الطريق إلى المدينة طويلاً. قال الرجل: «سنعود قبل المساء»، ثم أخذ كتابه ومضى مع أصدقائه الثلاثة إلى السوق القديم حيث تباع الفواكه والخضروات؛ ولم يكن معهم سوى 25 ديناراً.',
  },
  {
    name: 'Hebrew',
    direction: 'rtl',
    text: 'המכתב הגיע בבוקר מוקדם, והדרך אל העיר הייתה ארוכה. "נחזור לפני הערב", אמר האיש, ואז לקח את ספרו והלך עם שלושת חבריו אל השוק הישן, שבו מוכרים פירות וירקות; היו להם רק 25 שקלים.',
  },
  {
    name: 'Thai',
    direction: 'ltr',
    text: 'เช้าวันนี้อากาศดีมาก ชาวบ้านตื่นแต่เช้าเพื่อไปตลาดริมแม่น้ำ เด็กนักเรียนเดินไปโรงเรียนพร้อมกับเพื่อนของเขา คุณยายขายผลไม้และขนมหวานอยู่ใต้ต้นไม้ใหญ่ ทุกคนยิ้มและทักทายกันอย่างมีความสุข',
  },
]
