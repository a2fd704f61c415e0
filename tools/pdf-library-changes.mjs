import { resolve } from 'node:path'
import { wordsInCode } from './brotli-words.mjs'
import { projectFolder } from './install.mjs'

/*
 * What the viewer changes in the PDF library, which has no other door for it. Each change says
 * - `why` the library's own way won't do,
 * - `where` in the library that is,
 * - what it is `shownBy`: a test that fails without it, or else what to look at,
 * - and its `edits`: [what the file says, what it should say]. What an edit names has to be there once; some need the edits
 *   of changes above them.
 *
 * After an update of the library, the build names the changes that no longer fit. Take such a one out, and try what shows it.
 * If nothing is missing, the library does it by itself now: leave the change out, and the module of `common/pdf-library/` that
 * it calls. Else find its place again by `where`, and write its edits anew.
 */

const ours = name => JSON.stringify(resolve(projectFolder, 'common/pdf-library', name))

const errorWithoutTrace = {
  why: 'For an error that is made while a file of code loads, browsers parse all of it again.',
  where: "what the library's own errors inherit from",
  shownBy: '`npm run bench`: the time until the first PDF file stands',
  edits: [
    [
      'BaseException.prototype = new Error();',
      'BaseException.prototype = Object.create(Error.prototype);',
    ],
  ],
}

export const pdfLibraryChanges = {
  'build/pdf.mjs': [
    errorWithoutTrace,
    {
      why: 'Whoever bounds what is drawn on a canvas has to know how long a line is.',
      where: 'the paths that operators are made into, all of them `Path2D`',
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [[/^/, `import { MeasuredPath as Path2D } from ${ours('measured-path.ts')};\n`]],
    },
    {
      why: 'Browsers leave light lines between rectangles that share an edge.',
      where: "`fill` and `eoFill` of a path, on the page's canvas",
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [/^/, `import { fillPath } from ${ours('fill-path.ts')};\n`],
        [
          /ctx\.fill\(path, "evenodd"\);(\s*this\.pendingEOFill = false;\s*\} else \{\s*)ctx\.fill\(path\);/,
          'fillPath(ctx, path, "evenodd");$1fillPath(ctx, path);',
        ],
      ],
    },
    {
      why: 'It looks at the clock after ten operations of a page, never within a pattern, and before the browser has drawn them. As that counts now, the time for one frame is longer.',
      where: "the loop over a page's operators, and what draws the tile of a pattern",
      shownBy: 'om/pdf/pages/drawing-limits.test.ts',
      edits: [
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
      ],
    },
    {
      why: 'It paints all triangles of a mesh in one go: they may cover its canvas four times.',
      where: 'what paints one triangle, once its corners are in order',
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [
          'if (y1 >= y3) {',
          `context.painted = (context.painted ?? 0) +
    (y3 - y1 + 1) * (Math.max(x1, x2, x3) - Math.min(x1, x2, x3) + 9) / 2;
  if (y1 >= y3 || context.painted > 1e7 + 4 * data.width * data.height) {`,
        ],
      ],
    },
    {
      why: 'It has notes on signs at the margin open beyond the page.',
      where: "the constructor of a note's popup, which places it",
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [/^/, `import { placeNote } from ${ours('note-place.ts')};\n`],
        [
          /style\.left = `\$\{this\.#position\[0\]\}%`;\s*style\.top = `\$\{this\.#position\[1\]\}%`;/,
          `placeNote(style, normalizedRect.map((side, index) =>
      index % 2 ? 100 * (side - pageY) / pageHeight : 100 * (side - pageX) / pageWidth));`,
        ],
      ],
    },
    {
      why: 'What is reached by a global object is kept in the build, used or not.',
      where: 'what the file puts into `globalThis` at its end',
      shownBy: '`npm run build`: the size of the scripts with the library',
      edits: [
        [/^\{\n {2}globalThis\._pdfjsTestingUtils = .*?^\}$/ms, ''],
        [/^globalThis\.pdfjsLib = \{.*?^\};$/ms, ''],
      ],
    },
    {
      why: "Where no worker runs, the page loads the worker's script, which is built without exports.",
      where: 'the getter that sets up the worker in the page',
      shownBy: 'a PDF file in the built viewer, where the page may start no workers',
      edits: [
        [
          'return worker.WorkerMessageHandler;',
          'return globalThis.pdfjsWorker.WorkerMessageHandler;',
        ],
      ],
    },
  ],
  'build/pdf.worker.mjs': [
    errorWithoutTrace,
    {
      why: 'It has all pictures of a page in the memory at once, each with all its points.',
      where:
        "where an operator for a picture has it unpacked; and browsers' own decoder for JPEG; and stencils",
      shownBy:
        'the memory that a page of large scans takes; large-pictures.test.ts tells that they look right',
      edits: [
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
        [/type: "image\/jpeg",\s*preferAnimation: false/, '$&,\n        ...this.fittingSize'],
        [
          'const imgArray = await image.getImageData(computedLength);',
          `const stencil = isOffscreenCanvasSupported &&
      await unpackLargeStencil(image, width, height, inverseDecode, pictureTools());
    if (stencil) {
      return { data: null, width: stencil.width, height: stencil.height, interpolate, bitmap: stencil };
    }
    $&`,
        ],
      ],
    },
    {
      why: "A photo whose colours are the device's, by the file, may have a profile of its own, which says otherwise.",
      where: "what browsers' own decoder for JPEG is told",
      shownBy: 'om/pdf/pages/photo-colors.test.ts',
      edits: [
        [
          /type: "image\/jpeg",\s*preferAnimation: false/,
          `$&,
        colorSpaceConversion: this.dict?.get("CS", "ColorSpace") instanceof Name ? "none" : "default"`,
        ],
      ],
    },
    {
      why: 'It draws nothing of a picture that lacks some bytes.',
      where: 'where the bytes of a picture are read, before they become points',
      shownBy: 'om/pdf/pages/damaged-files.test.ts',
      edits: [
        [/^/, `import { fillUp } from ${ours('fill-up.ts')};\n`],
        [
          /(const imageBytes = )(await this\.image\.getImageData\(length, this\.jpxDecoderOptions\));/,
          '$1fillUp($2, length, this);',
        ],
      ],
    },
    {
      why: 'What was read of a damaged stream before its fault is worth showing.',
      where: 'the loop that unpacks deflated data',
      shownBy: 'om/pdf/pages/damaged-files.test.ts',
      edits: [
        [
          /(let limit = buffer \? buffer\.length : 0;\s*let pos = this\.bufferLength;)(\s*while \(true\) \{.*?\n {4}\})/s,
          `$1
    try {$2
    } catch (error) {
      this.bufferLength = pos;
      this.#endsStreamOnError(error.message);
    }`,
        ],
      ],
    },
    {
      why: 'A page that a file names and lacks would take all after it along.',
      where: 'the walks through the tree of pages: to one page, and to all',
      shownBy: 'om/pdf/pages/damaged-files.test.ts',
      edits: [
        [
          'if (!(currentNode instanceof Dict)) {',
          `$&
        if (currentPageIndex++ !== pageIndex) continue;`,
        ],
        [
          /(addPageError\(new FormatError\("Page dictionary kid reference[^"]*"\)\);\s*)break;/,
          '$1queueItem.posInKids++; continue;',
        ],
      ],
    },
    {
      why: 'It would read the numbers that a map gives letters as those of the font.',
      where: 'where a font without a map to Unicode gets the one of its collection',
      shownBy: 'om/pdf/text/actual-texts.test.ts',
      edits: [
        [/^/, `import { orderingOf } from ${ours('letter-numbers.ts')};\n`],
        [
          /(ucs2CMapName = .*?-\$\{)(ordering)(\}-UCS2)/,
          '$1orderingOf(properties.cidEncoding, $2)$3',
        ],
      ],
    },
    {
      why: 'It takes the codes of letters that are pictures for those of Western Europe.',
      where: 'where a font without a map to Unicode gets one by the names of its letters',
      shownBy: 'om/pdf/text/actual-texts.test.ts',
      edits: [
        [/^/, `import { lettersOfBitmaps } from ${ours('bitmap-letters.ts')};\n`],
        [
          'assert(!properties.composite, "Must be a simple font.");',
          `$&
    const ofBitmaps = properties.type === "Type3" && lettersOfBitmaps(properties.differences);
    if (ofBitmaps) return ofBitmaps;`,
        ],
      ],
    },
    {
      why: 'Its formula for inks has printed black a bluish grey, which most texts for printers are in.',
      where: 'what makes red, green and blue of four inks: the part of black alone',
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [/^/, `import { takenByBlack } from ${ours('black-ink.ts')};\n`],
        ['k * (-21.86122147463605 * k - 189.48180835922747)', '-takenByBlack(k, 0)'],
        ['k * (-20.737325471181034 * k - 187.80453709719578)', '-takenByBlack(k, 1)'],
        ['k * (-22.33816807309886 * k - 180.12613974708367)', '-takenByBlack(k, 2)'],
      ],
    },
    {
      why: 'It takes the width of signs that a font lacks for that of a letter, so that no font with another one is monospaced. Digits alone tell nothing: most fonts have them equally wide.',
      where: 'where it finds out whether all letters of a font have one width',
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [
          'let firstWidth = defaultWidth;',
          `const isTold = !properties.composite && Object.values(glyphsWidths).filter(Boolean).length > 20;
    let firstWidth = isTold ? 0 : defaultWidth;`,
        ],
      ],
    },
    {
      why: 'It would show letters for the signs of a missing font.',
      where: 'where a font without a file gets its letters, by its name',
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [/^/, `import { symbolCodes } from ${ours('symbol-codes.ts')};\n`],
        [
          '} else if (isStandardFont || isMappedToStandardFont) {',
          `} else if (symbolCodes(name)) {
      this.toFontChar = symbolCodes(name);
    $&`,
        ],
      ],
    },
    {
      why: 'It reads the signs that are drawn, whatever the file says that they mean, takes letters with a mark for marks, and leaves out what parts the letters of Persian words.',
      where: '`getTextContent`: its glyphs and marked content; and the pattern that sorts glyphs',
      shownBy: 'om/pdf/text/actual-texts.test.ts',
      edits: [
        [/^/, `import { ActualTexts } from ${ours('actual-texts.ts')};\n`],
        ['const twoLastChars = [" ", " "];', 'const actualTexts = new ActualTexts();\n    $&'],
        [
          /category,\s*originalCharCode\s*\} = glyph;/,
          'originalCharCode } = glyph;\n        const category = actualTexts.categoryOf(glyph.category, glyph.unicode);',
        ],
        [
          'const glyphUnicode = glyph.unicode;',
          'const glyphUnicode = actualTexts.read(glyph.unicode, glyph.width);',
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
      ],
    },
    {
      why: 'A gap without a space, in a text that has some, is the place of letters in another font, which follow later.',
      where: '`getTextContent`: where it takes gaps for spaces',
      shownBy: 'om/pdf/text/actual-texts.test.ts',
      edits: [
        [
          'const twoLastChars = [" ", " "];',
          '$&\n    let hasSpaces = false;\n    let isSpaced = false;',
        ],
        ['saveLastChar(" ");', '$&\n          hasSpaces = isSpaced = true;'],
        [
          'width <= textOrientation * textContentItem.spaceInFlowMax',
          '$& && (isSpaced || !hasSpaces)',
        ],
        [
          'const glyphUnicode = actualTexts',
          'isSpaced &&= category.isZeroWidthDiacritic;\n        $&',
        ],
      ],
    },
    {
      why: 'It would take each word of a scan that lies askew for a line: they are as wide as in the picture, so their scales differ.',
      where:
        '`getTextContent`: how far a glyph is from the one before, by the direction of the text',
      shownBy: 'om/pdf/text/actual-texts.test.ts',
      edits: [
        [
          'applyInverseRotation(lastPosX, lastPosY, textContentItem.prevTransform)',
          'applyInverseRotation(lastPosX, lastPosY, currentTransform)',
        ],
        ['(matrix[2] * x + matrix[3] * y) / scale', '$&Y'],
        [
          'const scale = Math.hypot(matrix[0], matrix[1]);',
          '$&\n      const scaleY = Math.hypot(matrix[2], matrix[3]);',
        ],
      ],
    },
    {
      why: "What has no width mustn't have the space before it seen again behind it.",
      where: '`getTextContent`: what is kept of a glyph for the next one',
      shownBy: 'om/pdf/text/actual-texts.test.ts',
      edits: [
        [
          /if \(scaledDim\) \{(\s*textChunk\.prevTransform)/,
          'if (scaledDim || !category.isZeroWidthDiacritic) {$1',
        ],
        [
          'if (saveLastChar(glyphUnicode)) {',
          'if (glyphUnicode && saveLastChar(glyphUnicode)) {\n          textChunk.prevTransform = getCurrentTextTransform();',
        ],
      ],
    },
    {
      why: 'What is between a mark and its letter is no space.',
      where: '`getTextContent`: where it compares the places of two glyphs',
      shownBy: 'om/pdf/text/actual-texts.test.ts',
      edits: [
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
      ],
    },
    {
      why: 'Forms that programs fill have the values, but often no drawings of them.',
      where: 'the widgets: texts, choices, ticks and buttons, and who draws them anew',
      shownBy: 'om/pdf/pages/undrawn-fields.test.ts',
      edits: [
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
        [
          'const buf = ["/Tx BMC q", ',
          '$&this.getBorderAndBackgroundAppearances(annotationStorage), ',
        ],
      ],
    },
    {
      why: 'Where each sign has a box of its own, it stands in the middle.',
      where: 'what draws a text field with `comb`',
      shownBy: 'the field of a form with a box for each sign, which has no drawing of its own',
      edits: [
        [
          'const renderedComb = buf.join(',
          `hPadding = (combWidth - (this._getTextWidth(text, font) * fontSize) / text.length) / 2;
    $&`,
        ],
      ],
    },
    {
      why: 'What people wrote in a form is text, too. The page lays out as many notes and fields.',
      where: '`extractTextContent` of a page, and the base class of widgets',
      shownBy: 'om/pdf/pages/undrawn-fields.test.ts',
      edits: [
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
      ],
    },
    {
      why: 'Notes may lack drawings, too: shapes, arrows, stamps and text boxes.',
      where: 'the annotation of each kind, where it makes an appearance of its own',
      shownBy: 'om/pdf/pages/undrawn-notes.test.ts',
      edits: [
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
      ],
    },
    {
      why: 'So many equal pictures become one operation. A large one takes the page milliseconds each time.',
      where: "the optimizer of a page's operators",
      shownBy: 'the longest task while a page with 1000 equal pictures is drawn',
      edits: [
        ['MAX_IMAGES_IN_BLOCK = 1000', 'MAX_IMAGES_IN_BLOCK = 50'],
        ['MAX_SAME_IMAGES_IN_MASKS_BLOCK = 1000', 'MAX_SAME_IMAGES_IN_MASKS_BLOCK = 50'],
      ],
    },
    {
      why: 'It unpacks a large dictionary, which every worker would do at its start. Few files need it.',
      where: 'the decoder for Brotli',
      shownBy: '`npm run bench`: the time until the first PDF file stands',
      edits: [
        [
          'let BrotliDecode = makeBrotliDecode();',
          'let BrotliDecode = bytes => (BrotliDecode = makeBrotliDecode())(bytes);',
        ],
      ],
    },
    {
      why: 'A sixth of what a first file loads are words for Brotli, and few files need them.',
      where: "the decoder's dictionary, and where the worker hears of the page's settings",
      shownBy: 'om/pdf/pages/library-changes.test.ts',
      edits: [
        [/^/, `import { brotliWords } from ${ours('brotli-words.ts')};\nlet filesFolder;\n`],
        [wordsInCode, 'brotliWords(filesFolder), ""'],
        ['JpxImage.setOptions(options);', '$&\n    filesFolder = options.wasmUrl;'],
      ],
    },
    {
      why: 'It makes a class for every object that it reads, and browsers are ten times as slow with those.',
      where: '`makeSubStream` of a stream that comes in chunks',
      shownBy: '`npm run bench`: the time until the first PDF file stands',
      edits: [
        [
          /(function ChunkedStreamSubstream\(\) \{\}.*?)const subStream = new ChunkedStreamSubstream\(\);/s,
          `if (!Object.hasOwn(this, "Substream")) {
      $1this.Substream = ChunkedStreamSubstream;
    }
    const subStream = new this.Substream();`,
        ],
      ],
    },
  ],
  'web/pdf_viewer.mjs': [
    {
      why: 'It takes the library from a global object, which would keep all of it in the build.',
      where: 'the first and last lines of the file',
      shownBy: '`npm run build`: the size of the scripts with the library',
      edits: [
        [/^const (\{[^}]*\}) = globalThis\.pdfjsLib;$/m, "import $1 from 'pdfjs-dist';"],
        [/^globalThis\.pdfjsViewer = \{.*?^\};$/ms, ''],
      ],
    },
  ],
}
