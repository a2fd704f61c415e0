import type { LocaleHelper } from './locale-helper.ts'

/**
 * Makes what reads or writes a locale's notation when somebody first asks for it, and keeps it with the locale. The
 * locale itself has none of it: only those who import what reads load it, and nobody else can ask.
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
