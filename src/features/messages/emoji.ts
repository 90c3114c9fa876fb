/** Those that old phones know too. */
export const emoji = [
  ...'😀😁😂😄😅😆😊😋😍😎😏😌😘😜😝😉😇😒😓😔😖😞😢😭😤😠😡😱😨😰😳😵😴😷🙈🙋🙌🙏👍👏👌💪🌹🎉🎂❤⭐☀☔⚽✌',
]
