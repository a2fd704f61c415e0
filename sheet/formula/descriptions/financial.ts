// The notation is explained in read-descriptions.ts.
export const financial = `
rate: The interest for each period, such as 0.05/12 for 5% a year, paid monthly.
period: The number of the period, counted from 1.
periods: How many periods there are.
payment: What is paid in each period. Money that you pay is below 0.
present: What it is worth now, such as the amount of a loan.
future: What is left after the last payment; 0 if you leave it out.
type: When payments are made: 0 or nothing for the end of each period, 1 for its beginning.
cost: What the thing cost.
salvage: What it is worth in the end.
life: Over how many periods it loses its value.
settlement: The day on which the paper is bought.
maturity: The day on which it is paid back.
values: Amounts of money, those that you pay below 0.
dates: The day of each amount.
guess: A rate near the result, where it isn't found without.
fraction: The number below the fraction line, such as 8 for eighths.

ACCRINT(issue, first, settlement, rate, par, frequency, [basis]): The interest that a bond has earned since it was issued.
  issue: The day on which the bond was issued.
  first: The day on which interest is paid first.
  rate: The interest for a year.
  par: The nominal value of the bond.
  frequency: How often interest is paid in a year: 1, 2 or 4 times.
  basis: How days are counted: 0 or nothing for months of 30 days, 1 for the calendar, 2 for years of 360 days, 3 for years of 365 days, 4 for months of 30 days as in Europe.
  = ACCRINT(DATE(2024,1,1),DATE(2024,7,1),DATE(2024,7,1),0.05,1000,2) → 25
CUMIPMT(rate, periods, present, start_period, end_period, type): The interest that is paid for a loan over several periods.
  present: The amount of the loan.
  start_period: The first of these periods, counted from 1.
  end_period: The last of them.
  type: When payments are made: 0 for the end of each period, 1 for its beginning.
  = CUMIPMT(0.1,3,1000,1,3,0) → -206.34
CUMPRINC(rate, periods, present, start_period, end_period, type): What is paid back of a loan over several periods.
  present: The amount of the loan.
  start_period: The first of these periods, counted from 1.
  end_period: The last of them.
  type: When payments are made: 0 for the end of each period, 1 for its beginning.
  = CUMPRINC(0.1,3,1000,1,3,0) → -1000
DB(cost, salvage, life, period, [month]): What a thing loses of its value in a period, always at the same rate of what is left.
  month: How many months the first year has; 12 if you leave it out.
  = DB(1000,100,5,1) → 369
DDB(cost, salvage, life, period, [factor]): What a thing loses of its value in a period, at twice the even rate of what is left.
  factor: Another factor than 2.
  = DDB(1000,100,5,1) → 400
DOLLARDE(dollar, fraction): Turns a price with a fraction, written behind the decimal point, into a decimal one.
  dollar: The price, such as 1.02 for 1 and 2 sixteenths.
  = DOLLARDE(1.02,16) → 1.125
DOLLARFR(dollar, fraction): Turns a decimal price into one with a fraction, written behind the decimal point.
  dollar: The decimal price.
  = DOLLARFR(1.125,16) → 1.02
EFFECT(nominal_rate, periods): The rate for a year that comes of one that is paid in parts, with interest on the interest.
  nominal_rate: The nominal rate for a year.
  periods: How many times in a year interest is paid.
  = EFFECT(0.1,4) → 0.1038
FV(rate, periods, payment, [value], [type]): What even payments are worth after the last one.
  value: What there is at the beginning; 0 if you leave it out.
  = FV(0.05,10,-100) → 1257.79
FVSCHEDULE(principal, schedule): What an amount becomes at rates that change.
  principal: The amount.
  schedule: The rate of each period.
  = FVSCHEDULE(1000,{0.1,0.2}) → 1320
IPMT(rate, period, periods, present, [future], [type]): The interest in one payment for a loan.
  = IPMT(0.1,1,3,1000) → -100
IRR(values, [guess]): The rate that amounts earn which come in even periods.
  = IRR({-100,110}) → 0.1
ISPMT(rate, period, periods, value): The interest in one period of a loan that is paid back in equal parts.
  period: The number of the period. Here the first one is 0.
  value: The amount of the loan.
  = ISPMT(0.1,0,4,1000) → -100
  = ISPMT(0.1,1,4,1000) → -75
MIRR(values, finance_rate, reinvest_rate): The rate that amounts earn which come in even periods, where money has another price than it earns.
  finance_rate: The rate for money that you pay.
  reinvest_rate: The rate that you get for money that comes in.
  = MIRR({-100,50,60},0.1,0.12) → 0.0770
NOMINAL(effect_rate, periods): The nominal rate for a year that comes to another one with interest on the interest.
  effect_rate: The rate with interest on the interest.
  periods: How many times in a year interest is paid.
  = NOMINAL(0.1,4) → 0.0965
NPER(rate, payment, present, [future], [type]): How many even payments a loan takes.
  = NPER(0.01,-100,1000) → 10.59
NPV(rate, value1, [value2...]): What amounts are worth now that come at the end of even periods.
  value1: The amount of the first period, or a list of amounts.
  value2: Those of the next ones.
  = NPV(0.1,100,100) → 173.55
PDURATION(rate, present, future): How many periods an amount needs to become another one.
  present: The amount now.
  future: The amount that it should become.
  = PDURATION(0.025,2000,2200) → 3.86
PMT(rate, periods, present, [future], [type]): The even payment with which a loan is paid back.
  = PMT(0.05/12,360,200000) → -1073.64
PPMT(rate, period, periods, present, [future], [type]): What one payment pays back of a loan.
  = PPMT(0.1,1,3,1000) → -302.11
PV(rate, periods, payment, [future], [type]): What even payments are worth now.
  = PV(0.05,10,-100) → 772.17
RATE(periods, payment, present, [future], [type], [guess]): The interest for each period of a loan with even payments.
  = RATE(10,-100,800) → 0.0428
RRI(periods, present, future): The rate at which an amount becomes another one.
  present: The amount now.
  future: The amount in the end.
  = RRI(10,100,200) → 0.0718
SLN(cost, salvage, life): What a thing loses of its value in each period, always as much.
  = SLN(1000,100,5) → 180
SYD(cost, salvage, life, per): What a thing loses of its value in a period, evenly less each time.
  per: The number of the period, counted from 1.
  = SYD(1000,100,5,1) → 300
TBILLEQ(settlement, maturity, discount): The rate for a year at which a bond earns as much as a treasury bill.
  discount: The discount of the bill.
  = TBILLEQ(DATE(2024,1,1),DATE(2024,3,31),0.05) → 0.0513
TBILLPRICE(settlement, maturity, discount): The price of a treasury bill with a nominal value of 100.
  discount: The discount of the bill.
  = TBILLPRICE(DATE(2024,1,1),DATE(2024,3,31),0.05) → 98.75
TBILLYIELD(settlement, maturity, price): What a treasury bill earns in a year.
  price: Its price for a nominal value of 100.
  = TBILLYIELD(DATE(2024,1,1),DATE(2024,3,31),98.75) → 0.0506
XIRR(values, dates, [guess]): The rate for a year that amounts earn which come on any days.
  = XIRR({-1000,1100},{45000,45365}) → 0.1
XNPV(rate, values, dates): What amounts were worth on the first of their days.
  rate: The interest for a year.
  = XNPV(0.1,{-1000,1100},{45000,45365}) → 0
`
