import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function BodyInputRoute() {
  return (
    <ComingSoonScreen
      title="Замеры тела"
      icon="tape-measure"
      text="Здесь можно будет записать обхваты и добавить фото."
      back="/(tabs)"
    />
  );
}
