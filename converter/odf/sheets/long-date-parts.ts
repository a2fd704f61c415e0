/** Parts of a date whose numbers have all their digits: "03" and "2025" instead of "3" and "25". */
type LongPart = 'day' | 'month' | 'year'

/** How countries write days in numbers, by language where its countries agree. All others have no long part. */
const longParts: readonly (readonly [parts: readonly LongPart[], places: ReadonlySet<string>])[] = [
  [['day', 'month', 'year'], listPlaces('br eo eu fr hu lt ro sv de-AT en-JM pt-AO pt-PT')],
  [
    ['day', 'month'],
    listPlaces(
      'af am be bo cy da de dz et fo ga gd id it kl lb lg ms nb nn no pt sr st sw tn tr ug xh zu en-GB en-HK en-IE en-IN en-ZA',
    ),
  ],
  [
    ['month'],
    listPlaces(
      'bm ca es fy gl hr kk ln mg mt nl oc om rw sc sg so tk ur de-CH en-AU en-NZ fr-BE fr-CH fr-CI fr-SN it-CH',
    ),
  ],
  [['month', 'year'], listPlaces('is')],
  [['year'], listPlaces('bs cs el fi sk sv-FI zh-MO zh-TW')],
  [[], listPlaces('fr-CA')],
]

function listPlaces(names: string): ReadonlySet<string> {
  return new Set(names.split(' '))
}

/** Which parts of a date are long where a format leaves that to its language. */
export function findLongParts(language = '', country = ''): readonly string[] {
  const place = `${language}-${country}`
  const found =
    longParts.find(([, places]) => places.has(place)) ??
    longParts.find(([, places]) => places.has(language))
  return found?.[0] ?? []
}
