/** In the order of the parts that a page gives without a colour. */
const chartColours = [
  '#0bc99d',
  '#f9a54d',
  '#5b9cf5',
  '#f2706b',
  '#9b86e8',
  '#f5d04c',
  '#3fb8d8',
  '#e68abf',
  '#9bc63b',
  '#8b9aab',
]

export const chartColour = (index: number) => chartColours[index % chartColours.length]!
