interface ShortNames {
  /** from January on */
  readonly months?: string
  /** from Sunday on */
  readonly days?: string
}

/** For languages in which spreadsheet programs have other names than browsers. */
const ofPrograms: ReadonlyMap<string, ShortNames> = new Map([
  ['bg', { months: 'яну фев мар апр май юни юли авг сеп окт ное дек' }],
  ['de', { months: 'Jan Feb Mrz Apr Mai Jun Jul Aug Sep Okt Nov Dez' }],
  // Austria has those of browsers.
  ['de-AT', {}],
  ['en', { months: 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec' }],
  ['es', { months: 'ene feb mar abr may jun jul ago sep oct nov dic' }],
  ['he', { months: 'ינו פבר מרץ אפר מאי יונ יול אוג ספט אוק נוב דצמ' }],
  ['lt', { months: 'saus. vas. kov. bal. geg. birž. liep. rugp. rugs. spal. lapkr. gruod.' }],
  ['pt', { days: 'dom seg ter qua qui sex sáb' }],
  [
    'ru',
    { months: 'янв фев мар апр май июн июл авг сен окт ноя дек', days: 'Вс Пн Вт Ср Чт Пт Сб' },
  ],
  [
    'sv',
    {
      months: 'jan feb mar apr maj jun jul aug sep okt nov dec',
      days: 'sön mån tis ons tor fre lör',
    },
  ],
  ['uk', { months: 'січ лют бер кві тра чер лип сер вер жов лис гру' }],
])

/** The names that "mmm" and "ddd" stand for in a language, where browsers have others. */
export function findShortNames(language: string): {
  readonly [kind in keyof ShortNames]: readonly string[]
} {
  const names = ofPrograms.get(language) ?? ofPrograms.get(language.split('-', 1)[0]!)
  return { months: names?.months?.split(' '), days: names?.days?.split(' ') }
}
