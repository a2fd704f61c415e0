import type { LocaleHelper } from './locale-helper.ts'

/**
 * Makes the parser or converter of a locale when it is first asked for, and keeps it as long as the locale. It is no
 * member of the locale, so that its code loads only with those who import it.
 */
export function oncePerLocale<Part>(
  create: (locale: LocaleHelper) => Part,
): (locale: LocaleHelper) => Part {
  const known = new WeakMap<LocaleHelper, Part>()
  return locale => {
    let part = known.get(locale)
    if (part === undefined) {
      part = create(locale)
      known.set(locale, part)
    }
    return part
  }
}
