import { resolve } from 'node:path'
import { projectFolder } from './install.mjs'

/*
 * The PDF library comes in three large files that share nothing but the global object, so the bundler has to
 * keep all that is in them. Joined by imports, and without what the viewer never comes to, half of what the
 * page loads goes, and a sixth of the worker.
 */

/**
 * As the library's build marks its parts: editors of notes (so every `PDFViewer` has to be without them),
 * saving of chosen pages, and forms in XML.
 */
const unusedParts = {
  'build/pdf.mjs': /^;\/\/ \.\/src\/display\/editor\//,
  'build/pdf.worker.mjs':
    /^;\/\/ \.\/src\/core\/(?:editor\/pdf_editor|xfa\/(?:config|template))\.js/,
}

const ours = name => JSON.stringify(resolve(projectFolder, 'common/pdf-library', name))

/** For an error that is made while a file of code loads, browsers parse all of it again. */
const errorWithoutTrace = [
  'BaseException.prototype = new Error();',
  'BaseException.prototype = Object.create(Error.prototype);',
]

/** [what the file says, what it should say] */
const changes = {
  'build/pdf.mjs': [
    errorWithoutTrace,
    // Whoever bounds what is drawn on a canvas has to know how long a line is.
    [/^/, `import { MeasuredPath as Path2D } from ${ours('measured-path.ts')};\n`],
    [/^/, `import { fillPath } from ${ours('fill-path.ts')};\n`],
    [
      /ctx\.fill\(path, "evenodd"\);(\s*this\.pendingEOFill = false;\s*\} else \{\s*)ctx\.fill\(path\);/,
      'fillPath(ctx, path, "evenodd");$1fillPath(ctx, path);',
    ],
    // It looks at the clock after ten operations of a page, never within a pattern, and before the browser has drawn
    // them. As that counts now, the time for one frame is longer.
    [/^/, `import { drawingPace } from ${ours('drawing-pace.ts')};\n`],
    ['EXECUTION_TIME = 15', 'EXECUTION_TIME = 30'],
    ['argsArrayLen - i > EXECUTION_STEPS && ', ''],
    [
      /if \(chunkOperations && \+\+steps > EXECUTION_STEPS\) \{\s*if \(/,
      `{
        drawingPace.follow(this.ctx, chunkOperations);
        if (chunkOperations && `,
    ],
    [
      /graphics\.executeOperatorList\(operatorList\);\s*graphics\.endDrawing\(\);/,
      'drawingPace.drawPattern(() => { $& });',
    ],
    // It paints all triangles of a mesh in one go: they may cover its canvas four times.
    [
      'if (y1 >= y3) {',
      `context.painted = (context.painted ?? 0) +
    (y3 - y1 + 1) * (Math.max(x1, x2, x3) - Math.min(x1, x2, x3) + 9) / 2;
  if (y1 >= y3 || context.painted > 1e7 + 4 * data.width * data.height) {`,
    ],
    // It has notes on signs at the margin open beyond the page.
    [/^/, `import { placeNote } from ${ours('note-place.ts')};\n`],
    [
      /style\.left = `\$\{this\.#position\[0\]\}%`;\s*style\.top = `\$\{this\.#position\[1\]\}%`;/,
      `placeNote(style, normalizedRect.map((side, index) =>
      index % 2 ? 100 * (side - pageY) / pageHeight : 100 * (side - pageX) / pageWidth));`,
    ],
    [/^\{\n {2}globalThis\._pdfjsTestingUtils = .*?^\}$/ms, ''],
    [/^globalThis\.pdfjsLib = \{.*?^\};$/ms, ''],
    // Where no worker runs, the page loads the worker's script. It is built without exports.
    ['return worker.WorkerMessageHandler;', 'return globalThis.pdfjsWorker.WorkerMessageHandler;'],
  ],
  'build/pdf.worker.mjs': [
    errorWithoutTrace,
    // It has all pictures of a page in the memory at once, each with all its points.
    [
      /^/,
      `import { PagePictures, unpackLargeStencil } from ${ours('page-pictures.ts')};
const pictureTools = () =>
  ({ Stream, FlateStream, PredictorStream, JpegStream, JpxStream, rgb: ColorSpaceUtils.rgb });\n`,
    ],
    [
      /imgData = await (imageObj\.createImageData\(false, isOffscreenCanvasSupported\));/,
      `this.pagePictures ??= new PagePictures(pictureTools());
      imgData = await this.pagePictures.unpack(imageObj, () => $1);`,
    ],
    // A photo whose colours are the device's, by the file, may have a profile of its own, which says otherwise.
    [
      /type: "image\/jpeg",\s*preferAnimation: false/,
      `$&,
        colorSpaceConversion: this.dict?.get("CS", "ColorSpace") instanceof Name ? "none" : "default",
        ...this.fittingSize`,
    ],
    [
      'const imgArray = await image.getImageData(computedLength);',
      `const stencil = isOffscreenCanvasSupported &&
      await unpackLargeStencil(image, width, height, inverseDecode, pictureTools());
    if (stencil) {
      return { data: null, width: stencil.width, height: stencil.height, interpolate, bitmap: stencil };
    }
    $&`,
    ],
    [/^/, `import { fillUp } from ${ours('fill-up.ts')};\n`],
    [
      /(const imageBytes = )(await this\.image\.getImageData\(length, this\.jpxDecoderOptions\));/,
      '$1fillUp($2, length, this);',
    ],
    // What was read of a damaged stream before its fault is worth showing.
    [
      /(let limit = buffer \? buffer\.length : 0;\s*let pos = this\.bufferLength;)(\s*while \(true\) \{.*?\n {4}\})/s,
      `$1
    try {$2
    } catch (error) {
      this.bufferLength = pos;
      this.#endsStreamOnError(error.message);
    }`,
    ],
    // A page that a file names and lacks would take all after it along.
    [
      'if (!(currentNode instanceof Dict)) {',
      `$&
        if (currentPageIndex++ !== pageIndex) continue;`,
    ],
    [
      /(addPageError\(new FormatError\("Page dictionary kid reference[^"]*"\)\);\s*)break;/,
      '$1queueItem.posInKids++; continue;',
    ],
    // It would read the numbers that a map gives letters as those of the font.
    [/^/, `import { orderingOf } from ${ours('letter-numbers.ts')};\n`],
    [/(ucs2CMapName = .*?-\$\{)(ordering)(\}-UCS2)/, '$1orderingOf(properties.cidEncoding, $2)$3'],
    // It would show letters for the signs of a missing font.
    [/^/, `import { symbolCodes } from ${ours('symbol-codes.ts')};\n`],
    [
      '} else if (isStandardFont || isMappedToStandardFont) {',
      `} else if (symbolCodes(name)) {
      this.toFontChar = symbolCodes(name);
    $&`,
    ],
    // It reads the signs that are drawn, whatever the file says that they mean, and takes letters with a mark for marks.
    [/^/, `import { ActualTexts } from ${ours('actual-texts.ts')};\n`],
    ['const twoLastChars = [" ", " "];', 'const actualTexts = new ActualTexts();\n    $&'],
    [
      /category,\s*originalCharCode\s*\} = glyph;/,
      'originalCharCode } = glyph;\n        const category = actualTexts.categoryOf(glyph.category);',
    ],
    // A gap without a space, in a text that has some, is the place of letters in another font, which follow later.
    [
      'const twoLastChars = [" ", " "];',
      '$&\n    let hasSpaces = false;\n    let isSpaced = false;',
    ],
    ['saveLastChar(" ");', '$&\n          hasSpaces = isSpaced = true;'],
    ['width <= textOrientation * textContentItem.spaceInFlowMax', '$& && (isSpaced || !hasSpaces)'],
    // It would take each word of a scan that lies askew for a line: they are as wide as in the picture, so their scales differ.
    [
      'applyInverseRotation(lastPosX, lastPosY, textContentItem.prevTransform)',
      'applyInverseRotation(lastPosX, lastPosY, currentTransform)',
    ],
    ['(matrix[2] * x + matrix[3] * y) / scale', '$&Y'],
    [
      'const scale = Math.hypot(matrix[0], matrix[1]);',
      '$&\n      const scaleY = Math.hypot(matrix[2], matrix[3]);',
    ],
    // What has no width mustn't have the space before it seen again behind it.
    [
      /if \(scaledDim\) \{(\s*textChunk\.prevTransform)/,
      'if (scaledDim || !category.isZeroWidthDiacritic) {$1',
    ],
    [
      'if (saveLastChar(glyphUnicode)) {',
      'if (glyphUnicode && saveLastChar(glyphUnicode)) {\n          textChunk.prevTransform = getCurrentTextTransform();',
    ],
    // What is between a mark and its letter is no space.
    [
      'const textOrientation = Math.sign(textContentItem.width || textContentItem.totalWidth);',
      `let textOrientation = Math.sign(textContentItem.width || textContentItem.totalWidth);
      if (textOrientation === 0 && textContentItem.initialized) {
        const isMark = textContentItem.str.some(Boolean);
        if (isMark && Math.abs(advanceY) <= 0.5 * textContentItem.height) {
          resetLastChars();
          flushTextContentItem();
          return true;
        }
        if (!isMark) textOrientation = 1;
      }`,
    ],
    [
      'const glyphUnicode = glyph.unicode;',
      `isSpaced &&= category.isZeroWidthDiacritic;
        const glyphUnicode = actualTexts.read(glyph.unicode, glyph.width);`,
    ],
    [
      /(case OPS\.beginMarkedContent:\s*)(flushTextContentItem\(\);)/,
      '$1actualTexts.begin();\n            $2',
    ],
    [
      /(case OPS\.beginMarkedContentProps:\s*)(flushTextContentItem\(\);)/,
      `$1const named = args[1] instanceof Name && resources.get("Properties");
            const marked = named instanceof Dict ? named.get(args[1].name) : args[1];
            const actualText = marked instanceof Dict && marked.get("ActualText");
            actualTexts.begin(typeof actualText === "string" ? stringToPDFString(actualText) : undefined);
            $2`,
    ],
    [
      /(case OPS\.endMarkedContent:\s*)(flushTextContentItem\(\);)/,
      '$1actualTexts.end();\n            $2',
    ],
    ['|(\\\\p{Mn})|', '|^(\\\\p{Mn}+)$|'],
    // Forms that programs fill have the values, but often no drawings of them.
    [/^/, `import { isUndrawn } from ${ours('undrawn-fields.ts')};\n`],
    [
      'acroForm.get("NeedAppearances") === true,',
      '(acroForm.get("NeedAppearances") === true || isUndrawn(dict)),',
    ],
    [
      'if (!(customAppearance instanceof Dict)) {',
      `$&
      this.drawState(params, "check", this._decodeFormValue(params.dict.get("AS")) ?? this.data.fieldValue);`,
    ],
    [
      /const appearanceStates = params\.dict\.get\("AP"\);\s*if \(!\(appearanceStates instanceof Dict\)\) \{/,
      `$&
      this.drawState(params, "disc", this._decodeFormValue(params.dict.get("AS")));`,
    ],
    [
      '_getDefaultCheckedAppearance(params, type) {',
      `drawState(params, type, state) {
    if (!state || state === "Off") return;
    Object.assign(this.data, { fieldValue: state, exportValue: state, buttonValue: state });
    this._getDefaultCheckedAppearance(params, type);
    this._fallbackFontDict = this.fallbackFontDict;
  }
  $&`,
    ],
    ['if (this.data.password) {', 'if (this.data.password && !this._needAppearances) {'],
    [
      /value = this\.data\.fieldValue;(\s*if \(!value\) \{)/,
      'value = this.data.fieldValue;\n      if (this.data.password) value = value?.replace(/./gs, "*");$1',
    ],
    ['const buf = ["/Tx BMC q", ', '$&this.getBorderAndBackgroundAppearances(annotationStorage), '],
    // Where each sign has a box of its own, it stands in the middle.
    [
      'const renderedComb = buf.join(',
      `hPadding = (combWidth - (this._getTextWidth(text, font) * fontSize) / text.length) / 2;
    $&`,
    ],
    // What people wrote in a form is text, too. The page lays out as many notes and fields.
    [/^/, `import { joinLetters } from ${ours('boxed-letters.ts')};\n`],
    [
      '_getMKDict(rotation) {',
      `async drawnText(evaluator, task) {
    if (!this._hasText || !this.viewable || !this.data.fieldValue?.length) return null;
    const { rect } = this.data;
    const content = await this._getAppearance(evaluator, task, RenderingIntentFlag.DISPLAY, null);
    if (content !== null) {
      const transform = getTransformMatrix(rect, [0, 0, this.width, this.height], IDENTITY_MATRIX);
      return { stream: new StringStream(content), resources: this._fieldResources.mergedResources, transform };
    }
    if (!this.appearance) return null;
    const resources = await this.loadResources(RESOURCES_KEYS_TEXT_CONTENT, this.appearance);
    const { dict, pos } = this.appearance;
    let stream = this.appearance;
    if (!stream.isAsync) {
      // The page may be drawing it.
      stream.reset();
      stream = new Stream(stream.getBytes().slice(), 0, undefined, dict);
      this.appearance.pos = pos;
    }
    const matrix = lookupMatrix(dict.getArray("Matrix"), IDENTITY_MATRIX);
    const bounds = lookupRect(dict.getArray("BBox"), [0, 0, 1, 1]);
    return { stream, resources, transform: Util.transform(getTransformMatrix(rect, bounds, matrix), matrix) };
  }
  $&`,
    ],
    [
      /return (partialEvaluator\.getTextContent\(\{\s*stream: contentStream,[^}]*\}\);)/,
      `await $1
    if (intersector) return;
    for (const annotation of (await this._parsedAnnotations).slice(0, 4000)) {
      try {
        const text = await annotation.drawnText?.(partialEvaluator, task);
        if (!text) continue;
        const stateManager = new StateManager(new TextState());
        stateManager.state.ctm = text.transform;
        const lineEnd = { str: "", dir: "ltr", width: 0, height: 0, transform: text.transform, fontName: "", hasEOL: true };
        sink.enqueue({ items: [lineEnd], styles: { "": { fontFamily: "sans-serif" } }, lang: null }, 1);
        const { comb, fieldValue, rect } = annotation.data;
        await partialEvaluator.getTextContent({
          ...text, stateManager, task, disableNormalization, viewBox: rect,
          sink: comb && !fieldValue.includes(" ") ? joinLetters(sink) : sink
        });
      } catch (error) {
        task.ensureNotTerminated();
        warn(\`A field has no text: \${error}\`);
      }
    }`,
    ],
    // The same for notes.
    [
      /^/,
      `import { drawLineEnds, drawStamp, frameText, noteSign } from ${ours('undrawn-notes.ts')};\n`,
    ],
    [
      /if \(this\.borderStyle\.width === 0 && !fillColor\) \{/g,
      `if (!dict.has("BS") && !dict.has("Border")) this.borderStyle.setWidth(1);
      $&`,
    ],
    [
      'buffer.push(operator);',
      `if (this instanceof PolygonAnnotation) buffer.push("h");
          $&
          buffer.push(drawLineEnds(vertices, this.lineEndings, borderWidth, Boolean(fillColor)));`,
    ],
    [
      /`\$\{lineCoordinates\[2\]\} \$\{lineCoordinates\[3\]\} l`, "S"/,
      '$&, drawLineEnds(lineCoordinates, this.lineEndings, borderWidth, Boolean(fillColor))',
    ],
    [
      /(this\.data\.noHTML = false;)(\s*\}\s*mustBeViewedWhenEditing\(isEditing, modifiedIds = null\) \{\s*if \(isEditing\) \{\s*if \(!this\.data\.isEditable\))/,
      `$1
    if (this.appearance || !this._isOffscreenCanvasSupported) return;
    const size = { width: this.width, height: this.height };
    this.appearance = drawStamp(params.dict.get("Name")?.name, size, this.color, {
      font: new FakeUnicodeFont(params.xref, "sans-serif"),
      createStream: content => new StringStream(content),
      writeColor: color => getPdfColor(color, false)
    });
    this._streams.push(this.appearance);$2`,
    ],
    [
      /this\.appearance = (fakeUnicodeFont\.createAppearance\(.*, fontColor, strokeAlpha\));/,
      `this.appearance = frameText($1, {
          margins: params.dict.getArray("RD"),
          ground: params.dict.has("C") && this.color && getPdfColor(this.color, true),
          ink: getPdfColor(fontColor, false),
          lineWidth: ["BS", "Border"].some(name => params.dict.has(name)) ? this.borderStyle.width : 1,
          isSheer: strokeAlpha >= 0 && strokeAlpha < 1,
          createStream: content => new StringStream(content)
        });`,
    ],
    ['dict.has("Name") ? dict.get("Name").name : "Note"', 'noteSign(dict.get("Name")?.name)'],
    // So many equal pictures become one operation. A large one takes the page milliseconds each time.
    ['MAX_IMAGES_IN_BLOCK = 1000', 'MAX_IMAGES_IN_BLOCK = 50'],
    ['MAX_SAME_IMAGES_IN_MASKS_BLOCK = 1000', 'MAX_SAME_IMAGES_IN_MASKS_BLOCK = 50'],
    // Unpacks a large dictionary, which every worker would do at its start. Few files need it.
    [
      'let BrotliDecode = makeBrotliDecode();',
      'let BrotliDecode = bytes => (BrotliDecode = makeBrotliDecode())(bytes);',
    ],
    // Makes a class for every object that it reads, and browsers are ten times as slow with those.
    [
      /(function ChunkedStreamSubstream\(\) \{\}.*?)const subStream = new ChunkedStreamSubstream\(\);/s,
      `if (!Object.hasOwn(this, "Substream")) {
      $1this.Substream = ChunkedStreamSubstream;
    }
    const subStream = new this.Substream();`,
    ],
  ],
  'web/pdf_viewer.mjs': [
    [/^const (\{[^}]*\}) = globalThis\.pdfjsLib;$/m, "import $1 from 'pdfjs-dist';"],
    [/^globalThis\.pdfjsViewer = \{.*?^\};$/ms, ''],
  ],
}

export function trimPdfLibrary() {
  return {
    name: 'trim-pdf-library',
    transform: {
      filter: { id: /\/pdfjs-dist\/(?:build|web)\/[\w.]+\.mjs/ },
      handler(code, id) {
        const [, file] = /\/pdfjs-dist\/([\w./]+)/.exec(id)
        // Without a source map, which is six times as large as the code.
        return { code: emptyParts(change(code, file), file), map: { mappings: '' } }
      },
    },
  }
}

/** Whoever updates the library learns here which changes no longer fit: what each names has to be there once. */
function change(code, file) {
  const unfit = []
  const changed = (changes[file] ?? []).reduce((text, [before, after]) => {
    const result = text.replace(before, after)
    const isAmbiguous = typeof before === 'string' && text.split(before).length > 2
    if (result === text || isAmbiguous) unfit.push(before)
    return result
  }, code)
  if (unfit.length === 0) return changed
  throw new Error(
    `The PDF library's ${file} doesn't have this, or more than once:\n${unfit.join('\n')}`,
  )
}

/** The rest may still name a class of theirs, such as for `instanceof`: it finds an empty one. */
function emptyParts(code, file) {
  const marks = unusedParts[file]
  if (!marks) return code
  const parts = code.split(/^(?=;\/\/ \.\/)/m)
  const isUnused = part => marks.test(part)
  if (!parts.some(isUnused)) throw new Error(`The PDF library's ${file} has no part like ${marks}`)
  return parts.map(part => (isUnused(part) ? emptyClasses(part) : part)).join('')
}

function emptyClasses(part) {
  const names = part.matchAll(/^(?:class|const|function|let|var) (\w+)/gm)
  return Array.from(names, ([, name]) => `class ${name} {}\n`).join('')
}
