// The notation is explained in read-descriptions.ts.
// DAYS and ISOWEEKNUM belong to this group for apps that show functions by group.
export const textAndData = `
text: The text.
text1: The first text.
text2: Further texts.
find_text: The text to look for.
within_text: The text in which to look.
start_num: The place of the first letter, counted from 1.
num_chars: How many letters.
decimals: How many digits follow the decimal point, 2 if you leave it out. Below 0, it rounds to tens, hundreds and so on.

ARABIC(text): The value of a Roman number.
  = ARABIC("MMXXIV") → 2024
CHAR(number): The letter or sign that has a number.
  number: Its number in Unicode.
  = CHAR(65) → A
CLEAN(text): A text without line breaks, tabs and other signs that control printers.
  = CLEAN("one"&CHAR(10)&"two") → onetwo
CODE(text): The number of the first letter of a text.
  = CODE("A") → 65
CONCAT(text1, [text2...]) since 3.5: Joins texts. Of ranges, it joins all cells.
  ! CONCATENATE joins ranges row by row, and so has several results.
  = CONCAT("sun","flower") → sunflower
  = CONCAT({"a","b";"c","d"}) → abcd
CONCATENATE(text1, [text2...]): Joins texts.
  = CONCATENATE("sun","flower") → sunflower
DAYS(end_date, start_date): Counts the days from one date to another.
  end_date: The last date.
  start_date: The first date.
  = DAYS(DATE(2024,3,1),DATE(2024,2,1)) → 29
DOLLAR(number, [decimals]): A number as an amount of money, in text.
  number: The amount.
  = DOLLAR(1.5) | The text $1.50, with the currency of your region.
EXACT(text1, text2): Whether two texts are the same, capitals and small letters included.
  text2: The second text.
  = EXACT("Apple","apple") → FALSE
FIND(find_text, within_text, [start_num]): Where one text begins in another. Capitals and small letters differ.
  start_num: From which letter on to look, counted from 1.
  = FIND("n","Banana") → 3
  = FIND("n","Banana",4) → 5
FIXED(number, [decimals], [no_commas]): A number as a text with so many digits after the decimal point.
  number: The number to round.
  no_commas: TRUE leaves out the signs between thousands.
  = FIXED(1234.567,1) → 1,234.6
  = FIXED(1234.567,1,TRUE) → 1234.6
ISOWEEKNUM(date): The number of the week in which a date lies, as the international standard counts: weeks begin on Monday, and the first is that of the first Thursday.
  date: The date.
  = ISOWEEKNUM(DATE(2024,2,29)) → 9
LEFT(text, [num_chars]): The first letters of a text.
  num_chars: How many letters; one if you leave it out.
  = LEFT("sunflower",3) → sun
LEN(text): How many letters and signs a text has, spaces included.
  = LEN("sunflower") → 9
LOWER(text): A text in small letters.
  = LOWER("Sunflower") → sunflower
MID(text, start_num, num_chars): Some letters from the middle of a text.
  = MID("sunflower",4,4) → flow
PROPER(text): A text in which each word begins with a capital.
  = PROPER("apple tree") → Apple Tree
REPLACE(old_text, start_num, num_chars, new_text): Puts another text in the place of some letters.
  old_text: The text to change.
  num_chars: How many letters go.
  new_text: What takes their place.
  = REPLACE("sunflower",1,3,"corn") → cornflower
REPT(text, number_times): Repeats a text.
  number_times: How often.
  = REPT("ab",3) → ababab
RIGHT(text, [num_chars]): The last letters of a text.
  num_chars: How many letters; one if you leave it out.
  = RIGHT("sunflower",6) → flower
SEARCH(find_text, within_text, [start_num]): Where one text begins in another. Capitals and small letters are the same.
  start_num: From which letter on to look, counted from 1.
  = SEARCH("B","abc") → 2
SUBSTITUTE(text, old_text, new_text, [instance_num]): Puts one text in the place of another wherever that occurs.
  old_text: What to replace. Capitals and small letters differ.
  new_text: What takes its place.
  instance_num: Which occurrence to replace, counted from 1; all if you leave it out.
  = SUBSTITUTE("a-b-c","-","+") → a+b+c
  = SUBSTITUTE("a-b-c","-","+",2) → a-b+c
T(value): The value where it is a text, and otherwise an empty text.
  value: The value.
  = T("apple") → apple
TEXT(value, format_text): A value as a text in a number format.
  value: The number, date or time.
  format_text: The format's code.
  = TEXT(0.256,"0.0%") → 25.6%
  = TEXT(DATE(2024,2,29),"dd.mm.yyyy") → 29.02.2024
TRIM(text): A text without spaces at its ends, and with single ones between its words.
  = TRIM("  apple   tree ") → apple tree
UNICHAR(number): The letter or sign that has a number in Unicode.
  number: The number.
  = UNICHAR(937) → Ω
UNICODE(text): The number of the first letter of a text in Unicode.
  = UNICODE("Ω") → 937
UPPER(text): A text in capitals.
  = UPPER("Sunflower") → SUNFLOWER
VALUE(text): The number for which a text stands.
  text: A number, amount, date or time as somebody would type it.
  = VALUE("25%") → 0.25
`
