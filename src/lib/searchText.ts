/** For comparing what is searched for with what is there: "Свекла " finds "Свёкла". */
export const searchText = (text: string) =>
  text.trim().toLowerCase().replaceAll('ё', 'е').replace(/\s+/g, ' ');
