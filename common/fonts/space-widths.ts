import { boldCut } from './font-names.ts'

/**
 * How wide a space is in terms of its font's size, normal and bold, in 1/1000. Of others it is taken to be as wide as in the
 * font that stands in for them.
 */
const widths: Readonly<Record<string, readonly [normal: number, bold?: number]>> = {
  arial: [278],
  arialblack: [333],
  arialnarrow: [228],
  bookantiqua: [250],
  bookmanoldstyle: [320],
  calibri: [226],
  cambria: [220],
  candara: [212],
  centurygothic: [277],
  centuryschoolbook: [278],
  comicsansms: [299],
  constantia: [250],
  garamond: [250],
  georgia: [241, 254],
  gillsansmt: [278],
  impact: [176],
  inter: [281, 237],
  lato: [193],
  lucidagrande: [316],
  lucidasansunicode: [316],
  merriweather: [237],
  montserrat: [262, 283],
  notosans: [260],
  opensans: [260],
  oswald: [229, 256],
  palatinolinotype: [250],
  playfairdisplay: [249, 233],
  poppins: [267, 212],
  raleway: [255, 240],
  roboto: [248],
  segoeui: [274, 276],
  tahoma: [313, 293],
  timesnewroman: [250],
  trebuchetms: [301],
  verdana: [352, 342],
}

/** By the font's key (`fontKey`), for the cut that is asked for. */
export function spaceWidth(key: string, cut: number): number | undefined {
  const found = Object.hasOwn(widths, key) ? widths[key] : undefined
  return found && ((cut & boldCut && found[1]) || found[0])
}
