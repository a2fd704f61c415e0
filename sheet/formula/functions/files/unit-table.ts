export interface Unit {
  /** All units of its kind are multiples of this one. */
  readonly base: string
  /** how many of the base unit it is */
  readonly factor: number
  /** To this power prefixes count: 2 for areas, as a km² is 1000² m². 0 for units that take no prefix. */
  readonly power: number
  /** What 0 of it is in the base unit, where that isn't 0 too: 0 °C are 273.15 K. */
  readonly start?: number
}

type Factors = Readonly<Record<string, number>>

/** The point in which type is measured, in m: an inch has 72. */
const point = 0.0254 / 72
/** m */
const lightYear = 9.46073047258e15

/** By base unit. Names that mean the same are joined by "|"; a star stands behind units that take prefixes. */
const factors: Readonly<Record<string, Factors>> = {
  g: {
    'g*': 1,
    'u*': 1.660538782e-24,
    grain: 0.06479891,
    ozm: 28.349523125,
    lbm: 453.59237,
    stone: 6350.29318,
    sg: 14593.9029372064,
    'cwt|shweight': 45359.237,
    'uk_cwt|lcwt|hweight': 50802.34544,
    ton: 907184.74,
    'uk_ton|LTON|brton': 1016046.9088,
  },
  m: {
    'm*': 1,
    in: 0.0254,
    ft: 0.3048,
    yd: 0.9144,
    ell: 1.143,
    mi: 1609.344,
    Nmi: 1852,
    survey_mi: 1609.34721869444,
    'ang*': 1e-10,
    'Picapt|Pica': point,
    pica: 0.0254 / 6,
    ly: lightYear,
    'parsec|pc': 3.08567758128155e16,
  },
  s: { 's*|sec*': 1, 'mn|min': 60, hr: 3600, 'day|d': 86_400, yr: 31_557_600 },
  'm/s': {
    'm/s*|m/sec*': 1,
    'm/h*|m/hr*': 1 / 3600,
    mph: 0.44704,
    kn: 1852 / 3600,
    admkn: (0.3048 * 6080) / 3600,
  },
  Pa: {
    'Pa*|p*': 1,
    'atm*|at*': 101_325,
    'mmHg*': 133.322,
    psi: 6894.75729316836,
    Torr: 101_325 / 760,
  },
  N: { 'N*': 1, 'dyn*|dy*': 1e-5, lbf: 4.4482216152605, 'pond*': 0.00980665 },
  J: {
    'J*': 1,
    'e*': 1e-7,
    'c*': 4.184,
    'cal*': 4.1868,
    'eV*|ev*': 1.602176487e-19,
    'Wh*|wh*': 3600,
    'HPh|hh': 2684519.53769617,
    flb: 1.3558179483314,
    'BTU|btu': 1055.05585262,
  },
  W: { 'W*|w*': 1, 'HP|h': 745.69987158227, PS: 735.49875 },
  l: {
    'l*|L*|lt*': 1,
    tsp: 0.00492892159375,
    tspm: 0.005,
    tbs: 0.01478676478125,
    oz: 0.0295735295625,
    cup: 0.2365882365,
    'pt|us_pt': 0.473176473,
    uk_pt: 0.56826125,
    qt: 0.946352946,
    uk_qt: 1.1365225,
    gal: 3.785411784,
    uk_gal: 4.54609,
    barrel: 158.987294928,
    'in3|in^3': 0.016387064,
    'ft3|ft^3': 28.316846592,
    'yd3|yd^3': 764.554857984,
    'm3*|m^3*': 1000,
    bushel: 35.23907016688,
    'GRT|regton': 2831.6846592,
    MTON: 1132.67386368,
    'mi3|mi^3': 1000 * 1609.344 ** 3,
    'Nmi3|Nmi^3': 1000 * 1852 ** 3,
    'ly3|ly^3': 1000 * lightYear ** 3,
    'ang3*|ang^3*': 1e-27,
    'Picapt3|Picapt^3|Pica3|Pica^3': 1000 * point ** 3,
  },
  m2: {
    'm2*|m^2*': 1,
    'in2|in^2': 0.00064516,
    'ft2|ft^2': 0.09290304,
    'yd2|yd^2': 0.83612736,
    'ar*': 100,
    ha: 10_000,
    uk_acre: 4046.8564224,
    us_acre: 4046.87260987425,
    'mi2|mi^2': 2589988.110336,
    'Nmi2|Nmi^2': 1852 ** 2,
    Morgen: 2500,
    'ly2|ly^2': lightYear ** 2,
    'ang2*|ang^2*': 1e-20,
    'Picapt2|Picapt^2|Pica2|Pica^2': point ** 2,
  },
  T: { 'T*': 1, 'ga*': 1e-4 },
  bit: { 'bit*': 1, 'byte*': 8 },
}

const kelvin: Unit = { base: 'K', factor: 1, power: 1 }
const celsius: Unit = { base: 'K', factor: 1, power: 0, start: 273.15 }
const fahrenheit: Unit = { base: 'K', factor: 5 / 9, power: 0, start: 273.15 - 32 * (5 / 9) }
const rankine: Unit = { base: 'K', factor: 5 / 9, power: 0 }
const reaumur: Unit = { base: 'K', factor: 5 / 4, power: 0, start: 273.15 }

/** By their names. Letter case matters. */
export const units: ReadonlyMap<string, Unit> = new Map([
  ...Object.entries(factors).flatMap(([base, ones]) => listUnits(base, ones)),
  ['K', kelvin],
  ['kel', kelvin],
  ['C', celsius],
  ['cel', celsius],
  ['F', fahrenheit],
  ['fah', fahrenheit],
  ['Rank', rankine],
  ['Reau', reaumur],
])

export const unitPrefixes: ReadonlyMap<string, number> = new Map([
  ['Y', 1e24],
  ['Z', 1e21],
  ['E', 1e18],
  ['P', 1e15],
  ['T', 1e12],
  ['G', 1e9],
  ['M', 1e6],
  ['k', 1e3],
  ['h', 1e2],
  ['da', 10],
  ['e', 10],
  ['d', 0.1],
  ['c', 0.01],
  ['m', 1e-3],
  ['u', 1e-6],
  ['n', 1e-9],
  ['p', 1e-12],
  ['f', 1e-15],
  ['a', 1e-18],
  ['z', 1e-21],
  ['y', 1e-24],
  ['ki', 2 ** 10],
  ['Mi', 2 ** 20],
  ['Gi', 2 ** 30],
  ['Ti', 2 ** 40],
  ['Pi', 2 ** 50],
  ['Ei', 2 ** 60],
  ['Zi', 2 ** 70],
  ['Yi', 2 ** 80],
])

function listUnits(base: string, ones: Factors): [string, Unit][] {
  return Object.entries(ones).flatMap(([names, factor]) =>
    names.split('|').map((written): [string, Unit] => {
      const name = written.replace('*', '')
      // A name such as "m2" ends with its power.
      const power = name === written ? 0 : Number(/\d$/.exec(name)?.[0] ?? 1)
      return [name, { base, factor, power }]
    }),
  )
}
