import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { itemReplacementPatchId } from '../workout/items';
import type { SubstitutionCandidate } from './candidates';
import type { Substitutions, Work } from './createSubstitutions';
import type { ExerciseDetail } from './exerciseDetail';
import { openCandidateDetail } from './exerciseRoute';

interface CandidateCardProps {
  candidate: SubstitutionCandidate;
  detail: ExerciseDetail;
  substitutions: Substitutions;
  work: Work | null;
}

export function CandidateCard({ candidate, detail, substitutions, work }: CandidateCardProps) {
  const running = work?.candidateKey === candidate.key ? work.kind : null;
  return (
    <View role="group" aria-label={candidate.title}>
      <Card contentStyle={styles.card}>
        <Tappable onPress={() => openCandidateDetail(detail, candidate.item)} style={styles.words}>
          <View style={styles.head}>
            <AppText variant="bodyStrong" style={styles.title}>
              {candidate.title}
            </AppText>
            <Icon name="chevron-right" />
          </View>
          {!!candidate.meta && (
            <AppText variant="small" tone="soft">
              {candidate.meta}
            </AppText>
          )}
          <AppText variant="meta" tone="muted">
            Можно открыть разбор, проверить безопасность замены и применить её в план.
          </AppText>
        </Tappable>
        <ButtonRow>
          <Button
            variant="quiet"
            icon="shield-check-outline"
            label="Проверить замену"
            busy={running === 'check'}
            disabled={!!work}
            onPress={() => substitutions.previewCandidate(candidate)}
          />
          {detail.canApply && (
            <Button
              variant="secondary"
              icon="swap-horizontal"
              label={itemReplacementPatchId(detail.item) ? 'Заменить текущую' : 'Применить в план'}
              busy={running === 'apply'}
              disabled={!!work}
              onPress={() => substitutions.applyCandidate(candidate)}
            />
          )}
        </ButtonRow>
        {!detail.canApply && (
          <AppText variant="meta" tone="muted">
            Разбор кандидата. Применение доступно из исходного упражнения.
          </AppText>
        )}
      </Card>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.xs },
  words: { gap: space.xs },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  title: { flex: 1 },
});
