/** The element names of SVG without those that the engine uses as HTML elements, such as `a` and `style`. */
const svgElementNames: ReadonlySet<string> = new Set(
  (
    'altGlyph altGlyphDef altGlyphItem animate animateColor animateMotion animateTransform circle ' +
    'clipPath color-profile cursor defs desc ellipse feBlend feColorMatrix feComponentTransfer ' +
    'feComposite feConvolveMatrix feDiffuseLighting feDisplacementMap feDistantLight feDropShadow ' +
    'feFlood feFuncA feFuncB feFuncG feFuncR feGaussianBlur feImage feMerge feMergeNode feMorphology ' +
    'feOffset fePointLight feSpecularLighting feSpotLight feTile feTurbulence filter font font-face ' +
    'font-face-format font-face-name font-face-src font-face-uri foreignObject g glyph glyphRef hkern ' +
    'image line linearGradient marker mask metadata missing-glyph mpath path pattern polygon polyline ' +
    'radialGradient rect set stop svg switch symbol text textPath tref tspan use view vkern'
  ).split(' '),
)

/**
 * The lookup is exact and minds upper and lower case: `clipPath` gives true, `clippath` and
 * `CLIPPATH` give false. A name must therefore come in SVG's own spelling and without a prefix, so
 * `svg:rect` isn't found. `a` and `style` give false even where they stand inside an `svg`
 * element.
 */
export function isSvgElementName(tag: string): boolean {
  return svgElementNames.has(tag)
}
