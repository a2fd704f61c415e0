import type { Size } from '../size.ts'
import { Allowance } from './allowance.ts'
import { layoutCosts, mostOfPage } from './costs.ts'
import { MissingParts } from './missing-parts.ts'

/** What all objects of a page have in common */
interface Shared {
  readonly painting: Allowance
  readonly ornaments: Allowance
  readonly newFonts: Allowance
  readonly fonts: Set<string>
  readonly missing: MissingParts
}

function sharedOfPage(): Shared {
  const painting = new Allowance(mostOfPage.painting)
  const ornaments = painting.part(mostOfPage.ornaments)
  const newFonts = new Allowance(mostOfPage.fonts)
  return { painting, ornaments, newFonts, fonts: new Set(), missing: new MissingParts() }
}

/**
 * What one page may take a browser. Whoever draws something asks first, and leaves out what is refused: all that is
 * drawn together never costs more than the page is allowed. Costs are in ms, and `what` names in the console what is missing,
 * once for each page.
 */
export class PageBudget {
  /** px; nothing is painted beyond */
  readonly size: Size
  readonly #name: string
  readonly #layout: Allowance
  readonly #newFonts: Allowance
  readonly #shared: Shared
  #refusals = 0

  /** `name` is what the console calls the page. Pages that are laid out together share one `layout`. */
  constructor(
    name: string,
    size: Size,
    layout = new Allowance(mostOfPage.layout),
    shared = sharedOfPage(),
  ) {
    this.#name = name
    this.size = size
    this.#layout = layout
    this.#newFonts = shared.newFonts.part(mostOfPage.fontsOfObject)
    this.#shared = shared
  }

  /** For one of the page's objects, which are laid out one by one: it gets a part of what the page has left. */
  ofObject(): PageBudget {
    return new PageBudget(this.#name, this.size, this.#layout.part(mostOfPage.object), this.#shared)
  }

  /** How often the answer was no. */
  get refusals(): number {
    return this.#refusals
  }

  /** ms that it takes to lay out what was let through */
  get laidOut(): number {
    return this.#layout.spent
  }

  /** 0 while the page has nothing, 1 where there is no room for more of something */
  get spentShare(): number {
    const { painting, ornaments } = this.#shared
    const shares = [painting, ornaments, this.#layout].map(allowance => allowance.spentShare)
    return Math.max(...shares)
  }

  paint(what: string, cost: number): boolean {
    return this.#shared.painting.spend(cost) || this.#refuse(what)
  }

  /** What a shape can do without leaves enough for the others. */
  adorn(what: string, cost: number): boolean {
    return this.#shared.ornaments.spend(cost) || this.#refuse(what)
  }

  layOut(what: string, cost: number): boolean {
    return this.#layout.spend(cost) || this.#refuse(what)
  }

  /** Lets through as much as there is room for, and gives what that costs. */
  layOutPart(what: string, cost: number): number {
    const part = Math.min(cost, this.#layout.left)
    this.#layout.spend(part)
    if (part < cost) this.#refuse(what)
    return part
  }

  hasRoomFor(layoutCost: number): boolean {
    return layoutCost <= this.#layout.left
  }

  /** Fonts that came before cost nothing: the browser knows them by then. */
  useFont(name: string): boolean {
    if (this.#shared.fonts.has(name)) return true
    if (!this.#newFonts.spend(layoutCosts.font)) return this.#refuse('fonts')
    this.#shared.fonts.add(name)
    return true
  }

  #refuse(what: string): false {
    this.#refusals += 1
    this.#shared.missing.add(this.#name, what)
    return false
  }
}
