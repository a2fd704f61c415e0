/*
 * What a drawing may consist of. It can neither load nor run anything, change by itself, nor bring elements
 * of other kinds along.
 */

const words = (text: string): ReadonlySet<string> => new Set(text.trim().split(/\s+/))

/**
 * Kept apart as a set of its own, and spread into `knownElements` below: a name added here becomes
 * a known element as well. Capitals count, since a set compares exactly: "textPath" is found,
 * "textpath" isn't.
 */
export const textElements = words('text tspan textPath')

/**
 * Names must be spelled as SVG spells them, such as "clipPath" with its capital. Before one is
 * added, it has to keep to the rule at the top: "script" would run code, "animate" would let a
 * drawing change by itself, and "foreignObject" would bring in elements of other kinds. Order and
 * line breaks within the text don't matter, because `words` splits at any white space.
 */
export const knownElements: ReadonlySet<string> = new Set([
  ...textElements,
  ...words(`
    svg g defs symbol use switch a image path rect circle ellipse line polyline polygon
    clipPath mask pattern marker linearGradient radialGradient stop filter
    feBlend feColorMatrix feComponentTransfer feComposite feConvolveMatrix feDiffuseLighting
    feDisplacementMap feDistantLight feDropShadow feFlood feFuncA feFuncB feFuncG feFuncR
    feGaussianBlur feMerge feMergeNode feMorphology feOffset fePointLight feSpecularLighting
    feSpotLight feTile feTurbulence
  `),
])

/** Attributes that hold numbers and words, but no styles. */
export const plainAttributes = words(`
  x y x1 y1 x2 y2 z cx cy r rx ry fx fy fr dx dy width height d points viewBox preserveAspectRatio
  transform pathLength rotate textLength lengthAdjust startOffset method spacing side offset
  gradientUnits gradientTransform spreadMethod patternUnits patternContentUnits patternTransform
  clipPathUnits maskUnits maskContentUnits markerUnits markerWidth markerHeight refX refY orient
  filterUnits primitiveUnits in in2 result type values tableValues slope intercept amplitude exponent
  mode operator k1 k2 k3 k4 order kernelMatrix divisor bias targetX targetY edgeMode preserveAlpha
  surfaceScale diffuseConstant specularConstant specularExponent azimuth elevation pointsAtX pointsAtY
  pointsAtZ limitingConeAngle scale xChannelSelector yChannelSelector stdDeviation radius
  baseFrequency numOctaves seed stitchTiles systemLanguage lang xml:lang xml:space
`)

/** Styles that may also be written as attributes. */
export const styleAttributes = words(`
  alignment-baseline baseline-shift clip-path clip-rule color color-interpolation
  color-interpolation-filters color-rendering direction display dominant-baseline fill fill-opacity
  fill-rule filter flood-color flood-opacity font-family font-size font-size-adjust font-stretch
  font-style font-variant font-weight image-rendering letter-spacing lighting-color marker-end
  marker-mid marker-start mask mask-type opacity overflow paint-order shape-rendering stop-color
  stop-opacity stroke stroke-dasharray stroke-dashoffset stroke-linecap stroke-linejoin
  stroke-miterlimit stroke-opacity stroke-width text-anchor text-decoration text-rendering
  transform-origin unicode-bidi vector-effect visibility word-spacing writing-mode
`)

/**
 * Holds each name of `styleAttributes`, so one added there is known in styles too, but not the
 * other way round: "line-height" and "mix-blend-mode" stand only here. Some of the added names,
 * such as "x", "width" and "transform", are also in `plainAttributes`, because SVG allows them in
 * both places. The type is written out because `new Set` would otherwise give one that importers
 * could change.
 */
export const styleProperties: ReadonlySet<string> = new Set([
  ...styleAttributes,
  ...words(`
    background background-color cx cy font font-feature-settings font-kerning font-variant-caps
    font-variant-ligatures font-variant-numeric height isolation line-height marker mix-blend-mode r rx
    ry text-orientation text-transform transform transform-box white-space width x y
  `),
])

/** All that a style may call. What loads isn't among them, nor what takes a value from elsewhere. */
export const styleFunctions = words(`
  rgb rgba hsl hsla hwb lab lch oklab oklch color calc min max clamp
  matrix translate translatex translatey scale scalex scaley rotate skewx skewy skew
  blur brightness contrast drop-shadow grayscale hue-rotate invert opacity saturate sepia
  circle ellipse inset polygon
`)
