import { na } from '../../../syntax/error-values.ts'
import { number, text } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'

export const fileUnits: FunctionFamily = {
  CONVERT: defineFunction({
    args: [number, text, text],
    call: (amount, from, to) => convertUnits(amount, from, to) ?? na,
  }),
}

interface Unit {
  /** of which others are multiples */
  readonly base: string
  /** how many of the base unit it is */
  readonly factor: number
  /** in which decimal prefixes count: 2 for areas. 0 for units that take none. */
  readonly power: number
  /** of the base unit where it is at zero */
  readonly start?: number
}

/** Names that mean the same are joined by "|"; a star stands behind units that take prefixes. */
const listed: Readonly<Record<string, Readonly<Record<string, number>>>> = {
  g: {
    ...{ 'g*': 1, 'u*': 1.660538782e-24, grain: 0.06479891, ozm: 28.349523125, lbm: 453.59237 },
    ...{ stone: 6350.29318, sg: 14593.9029372064, 'cwt|shweight': 45359.237 },
    ...{ 'uk_cwt|lcwt|hweight': 50802.34544, ton: 907184.74, 'uk_ton|LTON|brton': 1016046.9088 },
  },
  m: {
    ...{ 'm*': 1, in: 0.0254, ft: 0.3048, yd: 0.9144, ell: 1.143, mi: 1609.344, Nmi: 1852 },
    ...{ survey_mi: 1609.34721869444, 'ang*': 1e-10, 'Picapt|Pica': 0.0254 / 72, pica: 0.0254 / 6 },
    ...{ ly: 9.46073047258e15, 'parsec|pc': 3.08567758128155e16 },
  },
  s: { 's*|sec*': 1, 'mn|min': 60, hr: 3600, 'day|d': 86_400, yr: 31_557_600 },
  'm/s': { 'm/s*|m/sec*': 1, 'm/h*|m/hr*': 1 / 3600, mph: 0.44704, kn: 1852 / 3600 },
  Pa: {
    'Pa*|p*': 1,
    'atm*|at*': 101_325,
    'mmHg*': 133.322,
    psi: 6894.75729316836,
    Torr: 101_325 / 760,
  },
  N: { 'N*': 1, 'dyn*|dy*': 1e-5, lbf: 4.4482216152605, 'pond*': 0.00980665 },
  J: {
    ...{ 'J*': 1, 'e*': 1e-7, 'c*': 4.184, 'cal*': 4.1868, 'eV*|ev*': 1.602176487e-19 },
    ...{
      'Wh*|wh*': 3600,
      'HPh|hh': 2684519.53769617,
      flb: 1.3558179483314,
      'BTU|btu': 1055.05585262,
    },
  },
  W: { 'W*|w*': 1, 'HP|h': 745.69987158227, PS: 735.49875 },
  l: {
    ...{ 'l*|L*|lt*': 1, tsp: 0.00492892159375, tspm: 0.005, tbs: 0.01478676478125 },
    ...{ oz: 0.0295735295625, cup: 0.2365882365, 'pt|us_pt': 0.473176473, uk_pt: 0.56826125 },
    ...{ qt: 0.946352946, uk_qt: 1.1365225, gal: 3.785411784, uk_gal: 4.54609 },
    ...{ barrel: 158.987294928, 'in3|in^3': 0.016387064, 'ft3|ft^3': 28.316846592 },
    ...{ 'yd3|yd^3': 764.554857984, 'm3*|m^3*': 1000 },
  },
  m2: {
    ...{ 'm2*|m^2*': 1, 'in2|in^2': 0.00064516, 'ft2|ft^2': 0.09290304, 'yd2|yd^2': 0.83612736 },
    ...{ 'ar*': 100, ha: 10_000, uk_acre: 4046.8564224, us_acre: 4046.87260987425 },
    ...{ 'mi2|mi^2': 2589988.110336 },
  },
  bit: { 'bit*': 1, 'byte*': 8 },
}

const units: ReadonlyMap<string, Unit> = new Map([
  ...Object.entries(listed).flatMap(([base, ones]) =>
    Object.entries(ones).flatMap(([names, factor]) =>
      names.split('|').map((written): [string, Unit] => {
        const name = written.replace('*', '')
        const power = name === written ? 0 : Number(/\d$/.exec(name)?.[0] ?? 1)
        return [name, { base, factor, power }]
      }),
    ),
  ),
  ...['C', 'cel'].map((name): [string, Unit] => [
    name,
    { base: 'K', factor: 1, power: 0, start: 273.15 },
  ]),
  ...['F', 'fah'].map((name): [string, Unit] => [
    name,
    { base: 'K', factor: 5 / 9, power: 0, start: 273.15 - 160 / 9 },
  ]),
  ...['K', 'kel'].map((name): [string, Unit] => [name, { base: 'K', factor: 1, power: 1 }]),
])

const prefixes: ReadonlyMap<string, number> = new Map([
  ...([
    ['T', 1e12],
    ['G', 1e9],
    ['M', 1e6],
    ['k', 1e3],
    ['h', 1e2],
    ['da', 10],
  ] as const),
  ...([
    ['e', 10],
    ['d', 0.1],
    ['c', 0.01],
    ['m', 1e-3],
    ['u', 1e-6],
    ['n', 1e-9],
  ] as const),
  ...([
    ['p', 1e-12],
    ['ki', 2 ** 10],
    ['Mi', 2 ** 20],
    ['Gi', 2 ** 30],
    ['Ti', 2 ** 40],
  ] as const),
])

function findUnit(name: string): Unit | undefined {
  const own = units.get(name)
  if (own) return own
  for (const length of [2, 1]) {
    const prefix = prefixes.get(name.slice(0, length))
    const unit = units.get(name.slice(length))
    if (prefix && unit?.power) return { ...unit, factor: unit.factor * prefix ** unit.power }
  }
  return undefined
}

/** Undefined where the units measure different things, or one of them is unknown. */
function convertUnits(amount: number, fromName: string, toName: string): number | undefined {
  const [from, to] = [findUnit(fromName), findUnit(toName)]
  if (!from || from.base !== to?.base) return undefined
  const product = amount * Number((from.factor / to.factor).toPrecision(15))
  if (from.start === to.start) return product
  // Degrees have few digits behind the point.
  const start = ((from.start ?? 0) - (to.start ?? 0)) / to.factor
  return Number((product + start).toFixed(9))
}
